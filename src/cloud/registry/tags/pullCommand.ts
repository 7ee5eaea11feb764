import type { Tag } from '@/service-definitions/registry.v1'

/** `reference`: the registry's image prefix, "/" and the repository. */
export function pullCommand(reference: string, { name, artifact_type }: Tag) {
  if (artifact_type === 'HELM_CHART') return `helm pull oci://${reference} --version ${name.replaceAll('_', '+')}`
  return `${artifact_type === 'CONTAINER_IMAGE' ? 'docker' : 'oras'} pull ${reference}:${name}`
}
