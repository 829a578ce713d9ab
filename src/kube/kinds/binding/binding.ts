import type { RoleRef, Subject } from "kubernetes-types/rbac/v1.d.ts";
import { HashSet } from "#core/utilities/collections/hash-set.ts";
import { KubeObject } from "#kube/api/kube-object.ts";
import type { BaseKubeObjectStore } from "#kube/stores/base-store.ts";

/** Gives the rights of a role to subjects: users, groups and service accounts. */
export class Binding extends KubeObject {
  declare readonly roleRef: RoleRef;
  declare readonly subjects?: readonly Subject[];

  getSubjects(): readonly Subject[] {
    return this.subjects ?? [];
  }

  getSubjectNames(): string {
    return this.getSubjects()
      .map(({ name }) => name)
      .join(", ");
  }
}

/** Equal for subjects that are the same. */
export const getSubjectHash = ({ kind, apiGroup = "", namespace = "", name }: Subject): string =>
  JSON.stringify([kind, apiGroup, namespace, name]);

/** Fails where somebody else has changed the binding meanwhile, whose change would be lost. */
export const updateSubjects = <SomeBinding extends Binding>(
  store: BaseKubeObjectStore<SomeBinding>,
  binding: SomeBinding,
  subjects: readonly Subject[],
): Promise<SomeBinding> => {
  const { resourceVersion } = binding.metadata;

  return store.patch(binding, { metadata: { resourceVersion }, subjects }, "merge");
};

export const removeSubjects = <SomeBinding extends Binding>(
  store: BaseKubeObjectStore<SomeBinding>,
  binding: SomeBinding,
  removed: Iterable<Subject>,
): Promise<SomeBinding> => {
  const staying = new HashSet(binding.getSubjects(), getSubjectHash);

  for (const subject of removed) {
    staying.delete(subject);
  }

  return updateSubjects(store, binding, [...staying]);
};
