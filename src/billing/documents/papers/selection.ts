import { inject, reactive, type InjectionKey } from 'vue'

/** The papers that are picked for sending, by `getPaperDocumentUid`. They stay picked throughout the section. */
export const selectedPapersKey: InjectionKey<Set<string>> = Symbol('selectedPapers')

export const useSelectedPapers = () => inject(selectedPapersKey, () => reactive(new Set<string>()), true)
