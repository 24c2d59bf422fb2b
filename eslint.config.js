import prettier from 'eslint-config-prettier'
import vue from 'eslint-plugin-vue'
import globals from 'globals'
import ts from 'typescript-eslint'
import { floors } from './utils/lint/floors.js'

/** Who may import whom: everybody may import `share`; see `room` for what else. */
const ROOMS = ['shell', 'bridge', 'Main', 'Render', 'viewer', 'pageEditor', 'tools', 'service']

const room = (name, mayImport = []) => {
  const closed = ROOMS.filter((other) => other !== name && !mayImport.includes(other))
  return {
    files: [`src/${name}/**/*.{ts,vue}`],
    rules: {
      'no-restricted-imports': [
        'error',
        {
          patterns: [
            {
              regex: `^(\\.\\./)+(src/)?(${closed.join('|')})(/|$)${name === 'Render' ? '' : '|^@render/'}`,
              message: `src/${name} may import ${['share', ...mayImport].join(' and ')} and its own folder only.`
            }
          ]
        }
      ]
    }
  }
}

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
            ':matches(ImportDeclaration, ImportExpression, ExportAllDeclaration, ExportNamedDeclaration) > Literal.source[value=/^(\\.|@(share|render)\\W)/]:not([value=/\\.\\w+(\\?\\w+)?$/])',
          message: 'An import names its file with the ending, as Node.js needs it.'
        }
      ],
      'vue/multi-word-component-names': 'off',
      'vue/require-default-prop': 'off'
    }
  },
  room('share'),
  room('shell'),
  room('bridge'),
  room('Main', ['shell']),
  room('Render'),
  {
    files: ['src/Render/**/*.{ts,vue}'],
    plugins: { house: { rules: { floors } } },
    rules: { 'house/floors': 'error' }
  },
  room('viewer'),
  room('pageEditor'),
  room('tools'),
  room('service'),
  prettier
)
