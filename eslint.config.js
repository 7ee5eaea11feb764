import vue from 'eslint-plugin-vue'
import { defineConfig, globalIgnores } from 'eslint/config'
import ts from 'typescript-eslint'
import house from './scripts/house.js'

const ownFigures = [
  {
    selector: 'MemberExpression[property.name=/^(toFixed|toLocale(Date|Time)?String)$/]',
    message: 'A figure is written by `measured`, a sum by `formatRoubles`, a date by `formatDate`; `roundTo` rounds.',
  },
]

const ownReplies = [
  {
    selector:
      "CallExpression[callee.name='accept'] > CallExpression.arguments[callee.property.name='catch'] CallExpression[callee.name='unlessDone']",
    message: 'An empty reply would pass by it: `accept(…).catch(unlessDone(…))`.',
  },
]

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
      'no-restricted-syntax': ['error', ...ownFigures, ...ownReplies],
      'vue/no-restricted-syntax': ['error', ...ownFigures, ...ownFields],
    },
  },
  { files: ['src/**/*.{ts,vue}'], plugins: { house }, rules: { 'house/imports': 'error', 'house/weight': 'error' } },
)
