import vue from 'eslint-plugin-vue'
import { defineConfig, globalIgnores } from 'eslint/config'
import ts from 'typescript-eslint'
import house from './scripts/house.js'

const ownFigures = [
  {
    selector: 'MemberExpression[property.name=/^(toFixed|toLocale(Date|Time)?String)$/]',
    message: 'A figure is written by `measured`, a sum by `formatRoubles`, a date by `formatDate`; `roundTo` rounds.',
  },
  {
    selector:
      "BinaryExpression[operator='/'] > CallExpression.left[callee.object.name='Math'][callee.property.name=/^(ceil|round|floor)$/] > BinaryExpression[operator='*']",
    message: '`Math.ceil(x * 100) / 100` adds a kopeck to one amount in fifteen: `roundTo` and `roundUp` do not.',
  },
]

/** The English texts come after the code: what is translated at once stays Russian. */
const ownTexts = {
  selector: "CallExpression[callee.name='t']:not(:function *)",
  message: '`t()` stands inside a function, so that it is called when the text is shown.',
}

const ownMarkup = ['innerHTML', 'outerHTML', 'insertAdjacentHTML'].map((property) => ({
  property,
  message: 'Markup is shown by `SafeHtml`, Markdown by `v-markdown`.',
}))
const ownWindows = {
  object: 'window',
  property: 'open',
  message:
    'Blocked some 5 seconds after the click: `openWindowFor` opens it on the click; `openUrl` knows the phone app.',
}

const ownFields = [
  {
    selector:
      "VStartTag:has(VAttribute[key.name='maxlength'], VAttribute[key.argument.name='maxlength']):not(:has(VAttribute[key.name.name='bind'][key.argument=null]))",
    message: 'The browser would cut what is pasted: `v-bind="form.field(…)"` has it refused instead.',
  },
  {
    selector: "VStartTag:has(VAttribute[key.name='autofocus']):has(VAttribute[key.name='color'][value.value='error'])",
    message: "What can't be undone never gets the focus.",
  },
]

export default defineConfig(
  globalIgnores(['.vite', 'dist', 'test-results', 'playwright-report', 'public']),
  ts.configs.recommended,
  vue.configs['flat/essential'],
  {
    files: ['**/*.vue'],
    languageOptions: { parserOptions: { parser: ts.parser } },
    rules: {
      'vue/multi-word-component-names': 'off',
      'vue/no-v-html': 'error',
      'vue/block-lang': ['error', { script: { lang: 'ts' } }],
      'vue/no-restricted-html-elements': [
        'error',
        { element: ['v-form', 'VForm'], message: 'A form is a <form> with useForm.' },
      ],
    },
  },
  {
    rules: {
      '@typescript-eslint/no-unused-vars': ['error', { argsIgnorePattern: '^_', varsIgnorePattern: '^_' }],
      eqeqeq: ['error', 'always', { null: 'ignore' }],
    },
  },
  {
    files: ['src/**/*.{ts,vue}'],
    ignores: ['src/uikit/text/**', '**/*.test.ts'],
    rules: {
      'no-restricted-syntax': ['error', ...ownFigures],
      'vue/no-restricted-syntax': ['error', ...ownFigures, ...ownFields],
    },
  },
  {
    files: ['src/**/*.ts'],
    ignores: ['src/uikit/text/**', '**/*.test.ts'],
    rules: { 'no-restricted-syntax': ['error', ...ownFigures, ownTexts] },
  },
  {
    files: ['src/**/*.{ts,vue}'],
    ignores: ['src/uikit/**', '**/*.test.ts'],
    rules: { 'no-restricted-properties': ['error', ownWindows, ...ownMarkup] },
  },
  { files: ['src/**/*.{ts,vue}'], plugins: { house }, rules: { 'house/imports': 'error', 'house/weight': 'error' } },
)
