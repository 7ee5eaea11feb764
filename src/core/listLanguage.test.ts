import { expect, test } from 'vitest'
import { allOf, anyOf, atLeast, equals, notEquals, oneOf, search } from './listLanguage'

test.each([
  [equals('slug', 'a" OR id!="'), 'slug="a\\" OR id!=\\""'],
  [allOf(equals('archived', false), atLeast('memory', 1024)), 'archived=false AND memory>=1024'],
  [allOf(search(['name', 'ip'], 'x'), oneOf('region', ['a'])), '(name:"x" OR ip:"x") AND region="a"'],
  [allOf(search(['name', 'ip'], 'x'), oneOf('region', []), false), 'name:"x" OR ip:"x"'],
  [allOf(search(['name'], ''), undefined), ''],
  [allOf(search(['name'], 'a OR b)'), notEquals('type', 'CDN')), 'name:"a OR b)" AND type!="CDN"'],
  [allOf(allOf('a=1', anyOf('b=1', 'c=1')), 'd=1'), 'a=1 AND (b=1 OR c=1) AND d=1'],
  [anyOf(allOf('a=1', 'b=1'), allOf('a=2', 'b=2')), '(a=1 AND b=1) OR (a=2 AND b=2)'],
])('%s', (written, expected) => expect(written).toBe(expected))
