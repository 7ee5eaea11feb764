import { expect, it } from 'vitest'
import { BaseCollection, BaseModel } from './models'

interface Pet {
  id: number
  name: string
  kind: string
}
class PetModel extends BaseModel<Pet> {
  get uid() {
    return this._attributes.id
  }
  protected get defaults() {
    return { kind: 'cat' }
  }
}
class Pets extends BaseCollection<PetModel> {
  constructor(items: (PetModel | Partial<Pet>)[] = []) {
    super(items, PetModel)
  }
}

it('updates a known model in its place', () => {
  const pets = new Pets([{ id: 1, name: 'Anna' }, new PetModel({ id: 2, name: 'Boris' })])
  const anna = pets.findByUid('1' as never)
  expect(pets.add({ id: 1, name: 'Anna', kind: 'dog' })).toBe(anna)
  pets.replace(anna!, new PetModel({ id: 2, name: 'Vera' }))
  expect(pets.toJSON().map(({ name, kind }) => `${name} the ${kind}`)).toEqual(['Anna the dog', 'Vera the cat'])
  pets.removeByUid(1)
  expect([pets.length, pets.first]).toEqual([1, pets.last])
})

it('copies', () => {
  const pets = new Pets([{ id: 1, name: 'Anna' }])
  const copy = pets.clone()
  pets.first!.attributes.name = 'Vera'
  copy.add({ id: 2 })
  expect([copy.first!.attributes.name, pets.length]).toEqual(['Anna', 1])
  expect(new PetModel({ id: 3n as never }).toJSON()).toEqual({})
})
