import { expect, test, vi } from 'vitest'
import { createApp, defineComponent, Fragment, h, nextTick, ref } from 'vue'
import { allBuilt } from './turns'
import InPieces from './InPieces'

test('a page is built from top to bottom, each piece with all that it holds, and follows its data', async () => {
  let now = 0
  vi.spyOn(performance, 'now').mockImplementation(() => (now += 100)) // every piece takes a task
  const built: string[] = []
  const Piece = defineComponent({
    props: { name: { type: String, required: true } },
    setup: ({ name }) => (built.push(name), () => h('i', name)),
  })
  const rows = ref(['a', 'b', 'c'])
  const notices = ref<string[]>([])
  const page = document.createElement('div')
  createApp(() =>
    h(InPieces, () => [
      h(Piece, { name: 'head' }),
      h(
        Fragment,
        notices.value.map((name) => h(Piece, { name, key: name })),
      ),
      h('ul', [h(InPieces, () => rows.value.map((name) => h(Piece, { name, key: name })))]),
      h(Piece, { name: 'foot' }),
    ]),
  ).mount(page)
  expect(page.textContent).toBe('head')

  await allBuilt()
  expect(built).toEqual(['head', 'a', 'b', 'c', 'foot'])

  rows.value = ['b', 'd']
  notices.value = ['late', 'later']
  await allBuilt()
  await nextTick()
  expect(page.textContent).toBe('headlatelaterbdfoot')
  expect(built.splice(0).slice(5).sort()).toEqual(['d', 'late', 'later'])

  rows.value = ['new', 'newer', 'newest', 'b', 'd']
  await nextTick()
  rows.value = ['new', 'newer', 'newest', 'b']
  await nextTick()
  expect(page.textContent).toBe('headlatelaternewnewernewestbfoot')
  expect(built.splice(0).sort()).toEqual(['new', 'newer', 'newest'])

  rows.value = ['1', '2', '3', '4', 'new', 'newer', '5']
  await allBuilt()
  expect(built.sort(), 'what stays is not built anew').toEqual(['1', '2', '3', '4', '5'])
})

test('two lists of one page may hold the same ids', async () => {
  const servers = ref([1, 2])
  const drives = ref([1, 2, 3])
  const rowsOf = (name: string, ids: number[]) =>
    h(
      Fragment,
      ids.map((id) => h('i', { key: id }, `${name}${id} `)),
    )
  const page = document.createElement('div')
  createApp(() => h(InPieces, () => [rowsOf('server', servers.value), rowsOf('drive', drives.value)])).mount(page)
  await allBuilt()

  servers.value = [2, 3]
  drives.value = [3, 1]
  await nextTick()
  expect(page.textContent).toBe('server2 server3 drive3 drive1 ')
})

test('a row keeps its elements, with what is typed in them, also where its key has no text', async () => {
  const rows = ref([Symbol(), Symbol()])
  const page = document.createElement('div')
  const list = () => [
    h(
      Fragment,
      rows.value.map((key) => h('input', { key })),
    ),
  ]
  createApp(() => h(InPieces, list)).mount(page)
  await allBuilt()
  const last = page.querySelectorAll('input')[1]

  rows.value = rows.value.slice(1)
  await nextTick()
  expect(page.querySelector('input')).toBe(last)
})
