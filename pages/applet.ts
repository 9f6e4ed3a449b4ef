import { closeWhenAsked } from '@/app_shell/utils/closeWhenAsked'

// The element decodes the parameter itself.
const applet = /[?&]applet=([^&]+)/.exec(location.search)?.[1]
if (applet)
  document.body.replaceChildren(Object.assign(document.createElement('zuf-applet'), { applet }))
closeWhenAsked()
