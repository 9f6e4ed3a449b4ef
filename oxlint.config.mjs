/** Whom each top folder may import: the folders that it names, and all that these may import. */
const mayImport = {
  contract: [],
  dictionaries: ['contract'],
  chart_engine: ['dictionaries'],
  shell: ['contract'],
  app: ['shell', 'dictionaries'],
  app_shell: ['dictionaries'],
  market_data: ['app_shell'],
  components: ['market_data', 'chart_engine'],
  views: ['components'],
  windows: ['views'],
  pages: ['windows'],
  backend: ['dictionaries'],
  samples: [],
}
/**
 * Test, bench and scripts have no entry in mayImport, so no folder is ever allowed to import them,
 * and no import rules are made for them either.
 */
const topFolders = [...Object.keys(mayImport), 'test', 'bench', 'scripts']

/**
 * Follows the names down recursively, so components gets market_data, app_shell, dictionaries,
 * contract and chart_engine; the Set drops what two branches share. A folder named as a value
 * needs a key of its own, and a circle among the entries would recurse without end.
 */
const allBelow = (folder) => [
  ...new Set(mayImport[folder].flatMap((below) => [below, ...allBelow(below)])),
]

/** Folders lie no deeper in one another; below that, a path may not even lead so far up. */
const DEPTH = 6

/** Which path leads out of a folder depends on how deep the file lies in it. The deepest pattern that fits a file counts. */
const importsOf = (folder) =>
  Array.from({ length: DEPTH }, (_, depth) => {
    const allowed = allBelow(folder)
    // The folder itself is left out too, so its files may name each other as @/folder/file.
    const others = topFolders.filter((name) => ![folder, ...allowed].includes(name))
    const isFamily = folder === 'views' && depth > 0
    // For a file in chart_engine/a, depth is 1 and two steps up leave the top folder. Inside views
    // one step less is forbidden, as views/a/file.ts already leaves its family with a single ../
    // there.
    const outside = `(\\.\\./){${isFamily ? depth : depth + 1}}`
    const patterns = [
      {
        regex: `^@/(${others.join('|')})(/|$)`,
        message: `${folder}/ may import only: ${allowed.join(', ') || 'nothing'}.`,
      },
      {
        regex: isFamily ? `^(@/views(/|$)|${outside})` : `^${outside}`,
        message: isFamily
          ? 'A family of views imports no other one: what two of them use belongs in @/components.'
          : 'Import other top folders as @/folder/file.',
      },
    ]
    // Where several overrides fit a file, the later one wins, so the patterns have to stay in
    // order of growing depth.
    return {
      files: [`${folder}/${'*/'.repeat(depth)}**`],
      rules: { 'no-restricted-imports': ['error', { patterns }] },
    }
  })

const nodeGlobals = ['Buffer', 'clearImmediate', 'global', 'process', 'require', 'setImmediate']
const pageGlobals = [
  'addEventListener',
  'document',
  'getComputedStyle',
  'history',
  'HTMLElement',
  'Image',
  'localStorage',
  'location',
  'requestAnimationFrame',
  'sessionStorage',
  'window',
]

/**
 * A later override replaces the list of an earlier one instead of adding to it. That is why
 * app/bootstrap, which also lies in app, ends up with only the Node names forbidden, and why
 * contract and dictionaries get both lists in one call.
 */
const without = (globals, ...folders) => ({
  files: folders.map((folder) => `${folder}/**`),
  rules: { 'no-restricted-globals': ['error', ...globals] },
})

export default {
  plugins: ['typescript', 'import', 'unicorn', 'vue'],
  categories: { correctness: 'error', suspicious: 'warn' },
  rules: {
    'no-unused-vars': 'off',
    'no-shadow': 'off',
    'unicorn/no-array-sort': 'off',
    'unicorn/no-array-reverse': 'off',
    'unicorn/consistent-function-scoping': 'off',
    'import/default': 'off',
    'import/no-cycle': 'error',
    'import/no-unassigned-import': 'off',
    'no-underscore-dangle': 'off',
    'import/no-named-as-default': 'off',
    'import/no-named-as-default-member': 'off',
    'typescript/no-explicit-any': 'error',
    'no-var': 'error',
    'prefer-const': 'error',
    eqeqeq: ['error', 'always', { null: 'ignore' }],
    'unicorn/no-new-array': 'off',
  },
  ignorePatterns: ['app/dist', 'node_modules'],
  overrides: [
    ...Object.keys(mayImport).flatMap(importsOf),
    without(pageGlobals, 'app', 'backend', 'shell'),
    without(
      nodeGlobals,
      'app/bootstrap',
      'app/runtime/applet/template',
      'app/web',
      'app_shell',
      'chart_engine',
      'components',
      'market_data',
      'pages',
      'shell/page/scripts',
      'views',
      'windows',
    ),
    without([...nodeGlobals, ...pageGlobals], 'contract', 'dictionaries'),
    { files: ['**/*.test.ts'], rules: { 'no-restricted-globals': 'off' } },
  ],
}
