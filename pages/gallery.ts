/*
 * Mounts the widget gallery on sample services, which are installed before its modules load.
 */
import { createPinia } from 'pinia'
import { createApp } from 'vue'
import '@/components/common/styles/index.css'
import { installSampleServices } from '@/components/gallery/sampleServices'

installSampleServices()
/**
 * A static import would run before the services are installed.
 */
const { default: Gallery } = await import('@/components/gallery/Gallery.vue')
createApp(Gallery).use(createPinia()).mount('#app')
