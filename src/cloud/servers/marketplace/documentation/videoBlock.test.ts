import { expect, test } from 'vitest'
import { setUpVideoBlock } from './videoBlock'

test('a video takes its options, and web addresses only', () => {
  const block = document.createElement('div')
  const video = block.appendChild(document.createElement('video'))
  block.dataset.setup = '{broken'
  setUpVideoBlock(block)
  expect(video.outerHTML).toBe('<video></video>')

  const sources = [{ src: 'https://cdn.example/a.mp4', type: 'video/mp4' }, 'javascript:alert(1)']
  block.dataset.setup = JSON.stringify({ muted: true, controls: true, poster: 'javascript:alert(1)', sources })
  setUpVideoBlock(block)
  expect([video.volume, video.controls, video.getAttribute('poster')]).toEqual([0, true, null])
  expect(Array.from(video.children, (source) => source.getAttribute('src'))).toEqual(['https://cdn.example/a.mp4'])
})
