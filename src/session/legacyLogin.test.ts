import { firstValueFrom } from 'rxjs'
import { expect, test } from 'vitest'
import { AppError } from '@/core/errors/errors'
import { fakeBackend } from './fakeBackend'
import { LegacyLoginService, SendForgetPasswordCodeError } from './legacyLogin'

test('a refusal of the recovery speaks by its code, and only by codes that the method knows', async () => {
  const backend = await fakeBackend({})
  const service = new LegacyLoginService()
  const usual = new AppError().message
  const failureOf = (answer: object, ask: () => Parameters<typeof firstValueFrom>[0]) => {
    backend.answers['login.send_pass_code'] = backend.answers['login.check_code'] = answer
    return firstValueFrom(ask()).catch((error: unknown) => error)
  }
  const send = () => service.sendForgetPasswordCode(' Demo ')
  const check = () => service.checkCode({ login: 'demo', codeId: 1, code: ' 123 ' })

  expect(await failureOf({ code: -19, phone: '+7***12' }, send)).toMatchObject({
    message: usual,
    phone: '+7***12',
    codeIsSendCodeNotConfirmedNumber: true,
  })
  expect(await failureOf({ code_id: 0 }, send)).toBeInstanceOf(SendForgetPasswordCodeError)
  expect(await failureOf({ code: -33 }, send)).toMatchObject({ trustedHtml: true, message: /mailto:/ })
  expect(await failureOf({ code: '-36' }, check)).toMatchObject({ message: 'Неверный код', trustedHtml: false })
  expect(await failureOf({ code: -31 }, check)).toMatchObject({ message: usual })
  expect(await failureOf({ code_id: 5 }, check)).toEqual({ codeId: 5 })
  expect(backend.requests[0]!.body).toEqual({ login: 'demo' })
  expect(backend.requests.at(-1)!.body).toEqual({ login: 'demo', code_id: '1', code_text: '123' })
})

test('photos are sent with what their files and the storage tell, the storage first', async () => {
  const backend = await fakeBackend({ 'login.create_selfie': {} })
  const stored = { id: 3, hash: 'h', file_name: 'a', mime_type: 'image/jpeg', ok: true, size: 10 }
  const uploaded = { name: 'a', hash: 'h', id: 3, mime: 'image/jpeg', ok: true, size: 10, source: stored }
  await firstValueFrom(
    new LegacyLoginService().createSelfie({
      login: 'demo',
      newPhone: '+7 900',
      codeId: 1,
      code: '2',
      files: [uploaded, uploaded],
      originalFiles: [
        new File(['12'], 'IMG.2024.jpg', { type: 'image/jpeg', lastModified: 5 }),
        new File([], 'scan', { lastModified: 6 }),
      ],
    }),
  )
  expect(JSON.parse((backend.requests[0]!.body as { files: string }).files)).toMatchObject([
    { name: 'IMG.2024.jpg', extension: 'jpg', lastModified: 5, size: 10, hash: 'h' },
    { name: 'scan', extension: '', hash: 'h' },
  ])
})
