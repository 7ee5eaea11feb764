import { describe, expect, test } from 'vitest'
import { linkify, loadMarkdown } from '@/uikit/text/markdown'
import { normalizePost, type Post } from '../ticketRecords'
import { groupPosts, isContinuation } from './groupPosts'
import { shortenName } from './shortenName'
import { describeElapsed, describePostTime } from './times'

test.each([
  [-5, '0 мин. назад'],
  [3_599, '59 мин. назад'],
  [3_660, '1 ч. 1 мин. назад'],
  [90_061, '1 дн. 1 ч. назад'],
  [400 * 86_400, '1 г. 35 дн. назад'],
])('%i seconds with a department', (seconds, text) => expect(describeElapsed(seconds)).toBe(text))

describe('the time of a post', () => {
  const now = new Date(2026, 2, 1, 0, 30)
  test.each([
    [new Date(2026, 2, 1, 0, 5), { text: '00:05' }],
    [new Date(2026, 1, 28, 23, 50), { text: 'Вчера', tooltip: 'получено в 23:50' }],
    [new Date(2026, 1, 27, 9, 0), { text: '27.02.26', tooltip: 'получено в 09:00' }],
  ])('%s', (date, shown) => expect(describePostTime(date, true, now)).toEqual(shown))
})

test('answers without a name stand by themselves', () => {
  const answer = (id: number) => normalizePost({ id, text: '', support_info: {} } as never)
  expect(isContinuation(answer(2), answer(1))).toBe(false)
  expect(answer(1).support_info?.name).toBe('')
})

test.each([
  ['exact-name.txt', 'exact-name.txt'],
  ['twelve-chars.tar.gz', 'twelve-cha....gz'],
  ['README', 'README'],
  ['a-name-without-dot', 'a-name-wit...'],
])('the file name %s fits its chip', (name, short) => expect(shortenName(name)).toBe(short))

test('posts stand newest first; the support in one block, two people of the customer apart', () => {
  const customer = (id: number, name: string) => ({ id, timestamp: id, customer_info: { name } }) as Post
  const staff = (id: number, name: string) => ({ id, timestamp: id, support_info: { name } }) as Post
  const posts = [customer(1, 'a'), customer(2, 'a'), customer(3, 'b'), staff(4, 'x'), staff(5, 'y')]
  expect(groupPosts(posts).map((block) => block.map(({ id }) => id))).toEqual([[5, 4], [3], [2, 1]])
})

test('a plain text is cut at its links', async () => {
  const text = 'см. https://site.ru/x или a@b.ru,\njavascript:alert(1)'
  expect(linkify(text)).toEqual([{ text }])
  await loadMarkdown()
  expect(linkify(text)).toEqual([
    { text: 'см. ' },
    { text: 'https://site.ru/x', url: 'https://site.ru/x' },
    { text: ' или ' },
    { text: 'a@b.ru', url: 'mailto:a@b.ru' },
    { text: ',\njavascript:alert(1)' },
  ])
})
