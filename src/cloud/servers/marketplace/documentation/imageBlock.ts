import Swiper from 'swiper'
import 'swiper/css'
import type { SwiperOptions } from 'swiper/types'
import { t } from '@/core/text/i18n'
import { create, createIconButton, makePressable } from './elements'
import { openImageLightbox } from './imageLightbox'

/** After the last slide comes the first. On phones the neighbours show in the track's padding. */
const SLIDER_OPTIONS: SwiperOptions = { loop: true, spaceBetween: 8 }

function createImageSlider(block: HTMLElement, images: HTMLImageElement[], life: AbortSignal) {
  const slides = images.map((image) => create('div', 'swiper-slide', image))
  const bullets = images.map(() => create('button', 'image-block__bullet'))
  const previous = createIconButton('image-block__arrow', 'navArrowLeft-16-outlined', t('Влево'))
  const next = createIconButton('image-block__arrow _next', 'navArrowLeft-16-outlined', t('Вправо'))
  const track = create('div', 'swiper', create('div', 'swiper-wrapper', ...slides))
  block.replaceChildren(track, create('div', 'image-block__controls', previous, ...bullets, next))
  block.classList.add('_active')

  // It swallows the click that ends a drag.
  const slider = new Swiper(track, SLIDER_OPTIONS)
  life.addEventListener('abort', () => slider.destroy())
  previous.onclick = () => slider.slidePrev()
  next.onclick = () => slider.slideNext()

  slides.forEach((slide, index) => {
    slide.dataset.index = String(index)
    slide.ariaLabel = images[index].alt || t('Увеличить{#image}')
    makePressable(slide, () => openImageLightbox(images, { index, life, onClose: (last) => slider.slideToLoop(last) }))
    Object.assign(bullets[index], { type: 'button', ariaLabel: t('Изображение {0}', [index + 1]) })
    bullets[index].onclick = () => slider.slideToLoop(index)
  })
  function markCurrent() {
    bullets.forEach((bullet, index) => bullet.setAttribute('aria-current', String(index === slider.realIndex)))
    slides.forEach((slide, index) => (slide.tabIndex = index === slider.realIndex ? 0 : -1))
  }
  slider.on('slideChange', markCurrent)
  markCurrent()
}

/** One picture opens in the lightbox; several become a carousel whose slides do. */
export function setUpImageBlock(block: HTMLElement, life: AbortSignal) {
  const images = Array.from(block.children).filter(
    (child): child is HTMLImageElement => child.tagName === 'IMG' && !!child.getAttribute('src'),
  )
  if (life.aborted || !images.length) return
  if (images.length > 1) return createImageSlider(block, images, life)
  images[0].alt ||= t('Увеличить{#image}')
  makePressable(images[0], () => openImageLightbox(images, { life }))
}
