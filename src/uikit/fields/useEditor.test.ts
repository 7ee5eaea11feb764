import { expect, test } from 'vitest'
import { effectScope } from 'vue'
import { createResource } from '@/core/changes/resource'
import { useEditor } from './useEditor'

test('the form follows the newest record, except in what was edited', async () => {
  let stored = { name: 'web', check: { isOn: true, seconds: 10 } }
  const record = createResource({ empty: () => stored, read: async () => ({ ...stored }) })
  await record.load()
  stored = { ...stored, check: { isOn: false, seconds: 10 } }
  const editor = effectScope().run(() => useEditor(record, (data) => data))!
  expect(editor.isEdited).toBe(false)
  await record.load()
  editor.fields.check.seconds = 5
  stored = { ...stored, name: 'site' }
  await record.load()
  expect(editor).toMatchObject({ fields: { name: 'site', check: { isOn: false, seconds: 5 } }, isEdited: true })
  stored = { ...stored, name: 'mail' }
  const save = async (edit: (newest: typeof stored) => typeof stored) => edit(stored)
  expect(await editor.save(save)).toEqual({ name: 'mail', check: { isOn: false, seconds: 5 } })
  expect(record.data.check.seconds).toBe(10)
})
