import '@render/testing/host.ts'
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { BookConfigProto } from '@share/book/BookConfigProto.ts'
import { TEMPLATE_PART_KEYS, type MyTemplateEntry } from '@share/moduleTypes/myTemplate.ts'
import { plainCopy } from '@share/tools/plainCopy.ts'
import { afterAll, expect, test } from 'vitest'
import { mergeMyTemplateData } from './mergeMyTemplateData.ts'

const extfileDir = mkdtempSync(path.join(os.tmpdir(), 'template-'))
for (const name of ['logo.png', 'terms.txt', 'hello.mp3']) writeFileSync(path.join(extfileDir, name), name)
afterAll(() => rmSync(extfileDir, { recursive: true }))

const config = {
  template: 'Neat',
  settings: {
    settingsConfig: {
      appLogoIcon: 'extfile/logo.png',
      backGroundImgURL: 'extfile/gone.jpg',
      toolbarColor: '#123456'
    },
    aboutContent: { AboutAuthor: 'Ann', CompanyLogoFile: '../../private.png' },
    configPhoneNumber: { isSingleNum: true, singlePhoneNumber: '123' },
    downloadconfig: {
      isDownloadAttach: true,
      attachments: [{ file: 'extfile/gone.txt' }, { file: 'extfile/terms.txt' }]
    }
  },
  TOC: { catalogInfo: [{ caption: 'Start', page: 1 }], TableOfContentButtonVisible: false },
  bookmark: { tabs: [] },
  language: [{ language: 'German' }],
  password: { passwordInfo: { password: 'secret' } },
  voiceAssistant: {
    spirit: { type: 1 },
    playInfo: { defaultPauseTimeWhenFinished: 3, defaultPauseTimeWhenEmpty: 2 },
    pageAssistantList: [{}, { mp3OrVoice: 'mp3', mp3FilePath: 'extfile/hello.mp3' }]
  }
}

const plainBook = new BookConfigProto()
const merge = (parts: readonly string[]) =>
  mergeMyTemplateData(plainCopy(plainBook), {
    config,
    extfileDir,
    configList: TEMPLATE_PART_KEYS.map((key) => ({ key, checked: parts.includes(key) }))
  } as unknown as MyTemplateEntry)

test('every book gets the same parts, and names only files that the template has', () => {
  const first = merge(TEMPLATE_PART_KEYS)
  expect(first.book).toMatchObject({
    bookConfig: {
      BookTemplateName: 'Neat',
      toolbarColor: '#123456',
      appLogoIcon: 'files/extfile/logo.png',
      backGroundImgURL: '',
      CompanyLogoFile: '',
      AboutAuthor: 'Ann',
      TableOfContentButtonVisible: false,
      language: ['German']
    },
    ols: [{ caption: 'Start' }],
    phoneNumber: [{ number: '123' }],
    downloadconfig: { attachments: [{ file: 'files/extfile/terms.txt' }] },
    assistantConfig: {
      Assistant: {
        PlayInfo: { defaultPauseTimeWhenFinished: 3000, defaultPauseTimeWhenEmpty: 2000 },
        Resources: { mp3: { 1: { file: 'files/extfile/hello.mp3' } }, Pages: { totalCount: 2 } }
      }
    }
  })
  expect(first.templateFileList.map((file) => path.relative(extfileDir, file))).toEqual([
    'logo.png',
    'terms.txt',
    'hello.mp3'
  ])
  expect(merge(TEMPLATE_PART_KEYS)).toEqual(first)
})

test('passwords, multimedia and unchecked parts change nothing', () => {
  expect(merge(['password', 'editorFolder'])).toEqual({ book: plainBook, templateFileList: [] })
})
