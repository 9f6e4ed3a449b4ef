/*
 * Mounts the demo page alone, without store, router or widget host.
 */
import { createApp } from 'vue'
import DemoPage from '@/windows/demo/DemoPage.vue'

createApp(DemoPage).mount('#app')
