/**
 * What can be built and started beside the ordinary terminal. A row has, beside `about`:
 * - `inputs`: the build inputs of its pages. With them it has pages of its own, in `.cache/variants/`.
 * - `sources`: what those pages are built from, beside the usual.
 * - `program`: what is started, from the project's root; the terminal's main process unless given.
 * - `args`, `env`: for that program.
 * - `settings`: what its installation decides otherwise than usual.
 */
export const variants = {
  charts: {
    about: 'the chart engine alone, with cost lines, event marks and crossings',
    program: 'scripts/charts.ts',
  },
  hq: {
    about: 'quotes through the native SDK, with local sectors, search and code-table database',
    inputs: { VITE_DATA_SOURCE: 'HQ', VITE_CODE_TABLE_DB: '1' },
    env: { DEVUZUD_BACKEND_OPTIONS: '--signature optional' },
  },
  web: {
    about: 'the terminal in a plain browser, served by the local back end',
    inputs: { VITE_BUILD_TARGET: 'web' },
    sources: ['app', 'scripts/webScripts.ts'],
    program: 'scripts/web.ts',
  },
  launcher: {
    about: 'the daemon starts the sample application on an installed runtime',
    program: 'scripts/launchSample.ts',
  },
  applet: {
    about:
      'the sample application: a mini-program in a phone and as a desklet, and the tabbed page',
    program: '.cache/programs/cli.js',
    args: ['--app', 'samples/applet'],
  },
  demo: {
    about: 'a tab that shows what embedded pages may call',
    settings: { showDemoPage: true },
  },
}
