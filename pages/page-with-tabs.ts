/*
 * Mounts the page with tabs, with the shell's elements loaded first.
 */
import '@/app_shell/elements'
import { createApp } from 'vue'
import PageWithTabs from '@/windows/page_with_tabs/PageWithTabs.vue'

createApp(PageWithTabs).mount('#app')
