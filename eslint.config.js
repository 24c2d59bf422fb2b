import prettier from 'eslint-config-prettier'
import vue from 'eslint-plugin-vue'
import globals from 'globals'
import ts from 'typescript-eslint'
import { circles } from './utils/lint/circles.js'
import { floors } from './utils/lint/floors.js'
import { walls } from './utils/lint/walls.js'

export default ts.config(
  { ignores: ['dist/', 'node_modules/', 'resources/'] },
  ...ts.configs.recommended,
  ...vue.configs['flat/recommended'],
  { files: ['**/*.vue'], languageOptions: { parserOptions: { parser: ts.parser } } },
  {
    languageOptions: { globals: { ...globals.node, ...globals.browser } },
    rules: {
      // Types are checked by the compiler, which knows them.
      'no-undef': 'off',
      'no-restricted-syntax': [
        'error',
        {
          selector:
            ':matches(ImportDeclaration, ImportExpression, ExportAllDeclaration, ExportNamedDeclaration) > Literal.source[value=/^(\\.|@(share|render|viewer)\\W)/]:not([value=/\\.\\w+(\\?\\w+)?$/])',
          message: 'An import names its file with the ending, as Node.js needs it.'
        }
      ],
      'vue/multi-word-component-names': 'off',
      'vue/require-default-prop': 'off'
    }
  },
  { plugins: { house: { rules: { circles, floors, walls } } } },
  { files: ['src/**/*.{ts,vue,mjs}'], rules: { 'house/circles': 'error', 'house/walls': 'error' } },
  { files: ['src/Render/**/*.{ts,vue}'], rules: { 'house/floors': 'error' } },
  prettier
)
