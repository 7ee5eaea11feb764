import { expect, test } from 'vitest'
import { computed, createApp } from 'vue'
import { useKitDisplay } from './display'

test.each([
  [599, 'xs', true],
  [600, 'sm', true],
  [1279, 'md', true],
  [1280, 'lg', false],
  [2559, 'xl', false],
  [2560, 'xxl', false],
])('a window %i px wide is %s', (width, name, mobile) => {
  const display = createApp({}).runWithContext(useKitDisplay)
  const isSmall = computed(() => display.smAndDown)
  Object.assign(window, { innerWidth: width })
  window.dispatchEvent(new Event('resize'))
  expect([display.name, display.mobile, isSmall.value]).toEqual([name, mobile, ['xs', 'sm'].includes(name)])
})
