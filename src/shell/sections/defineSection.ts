import type { Component } from 'vue'
import type { RouteRecordRaw } from 'vue-router'
import { loadTexts, type TextSource } from '@/core/text/i18n'
import type { SectionDoors } from './doors'

declare module 'vue-router' {
  interface RouteMeta {
    /** The frame around the page: 'default' (header and menus) when absent. */
    layout?: 'default' | 'login' | 'logout'
    /** Every section's routes below this one's path become its children: they are declared with their whole path. */
    framesOtherSections?: boolean
    /** Its children are views of one page: moving among them does not lead to the top. */
    keepsScroll?: boolean
  }
}

type LazyComponent = () => Promise<Component | { default: Component }>

export interface Section {
  /** Each screen is a lazy import: `component: () => import('./FtpPage.vue')`. */
  routes: RouteRecordRaw[]
  /** `() => import('./en.json')`; fetched together with the section's first screen. */
  texts?: TextSource
  /** Dialogs that a banner may open, by the action name that it carries. */
  bannerDialogs?: Record<string, LazyComponent>
  /** What header, navigation and layout ask of this section: see `doors.ts`. */
  doors?: SectionDoors
}

/** A lazily loaded screen or dialog that arrives with its folder's English texts. */
export const withTexts =
  <Loaded>(load: () => Promise<Loaded>, texts: TextSource) =>
  async () =>
    (await Promise.all([load(), loadTexts(texts)]))[0]

function routeWithTexts(route: RouteRecordRaw, texts: TextSource): RouteRecordRaw {
  const { component, children } = route
  return {
    ...route,
    ...(typeof component === 'function' && { component: withTexts(component as LazyComponent, texts) }),
    ...(children && { children: children.map((child) => routeWithTexts(child, texts)) }),
  } as RouteRecordRaw
}

/** What a section's `section.ts` exports as its default. The shell collects these files by pattern. */
export function defineSection({ texts, ...section }: Section): Section {
  if (!texts) return section
  const all = <Loaders extends object>(loaders: Loaders | undefined) =>
    loaders &&
    (Object.fromEntries(Object.entries(loaders).map(([name, load]) => [name, withTexts(load, texts)])) as Loaders)
  return {
    ...section,
    texts,
    routes: section.routes.map((route) => routeWithTexts(route, texts)),
    bannerDialogs: all(section.bannerDialogs),
    doors: all(section.doors),
  }
}
