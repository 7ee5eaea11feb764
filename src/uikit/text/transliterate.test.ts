import { expect, test } from 'vitest'
import { toLatinLetters } from './transliterate'

test.each([
  ['Щукина Юлия', 'Shchukina Iuliia'],
  ['Қайрат Әбенов, Көкшетау', 'Kairat Abenov, Kokshetau'],
  ['Наталія Їжак', 'Nataliia Izhak'],
  ['Ӯктам Ҳакимӣ, Љиљана Ђурђевић', 'Uktam Hakimi, Ljiljana Durdevic'],
  ['Jörg Müller, Königstraße 5', 'Jorg Muller, Konigstrasse 5'],
  ['Łukasz Żółć, Əliyev', 'Lukasz Zolc, Aliyev'],
  ['И\u0306ошкар-Ола', 'Ioshkar-Ola'],
])('%s is %s in plain Latin letters', (text, latin) => expect(toLatinLetters(text)).toBe(latin))
