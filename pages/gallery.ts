import { createApp } from 'vue'
import '@/components/common/styles/index.css'
import Gallery from '@/components/gallery/Gallery.vue'

createApp(Gallery).mount('#app')
