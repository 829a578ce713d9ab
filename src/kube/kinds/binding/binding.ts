import { differenceBy, unionBy } from "es-toolkit";
import type { RoleRef, Subject } from "kubernetes-types/rbac/v1.d.ts";
import { KubeObject } from "#kube/api/kube-object.ts";
import type { BaseKubeObjectStore } from "#kube/stores/base-store.ts";
import { patchLatest } from "#kube/stores/patch-latest.ts";

/** Gives the rights of a role to subjects: users, groups and service accounts. */
export class Binding extends KubeObject {
  declare readonly roleRef: RoleRef;
  declare readonly subjects?: readonly Subject[];

  getSubjects(): readonly Subject[] {
    return this.subjects ?? [];
  }

  /** Service accounts with their namespaces, since each has one of the name "default". */
  getSubjectNames(): string {
    return this.getSubjects()
      .map(({ namespace, name }) => (namespace ? `${namespace}/${name}` : name))
      .join(", ");
  }
}

/** Equal for subjects that are the same. */
export const getSubjectHash = ({ kind, apiGroup = "", namespace = "", name }: Subject): string =>
  JSON.stringify([kind, apiGroup, namespace, name]);

/** Adds and removes whom the user has added to those of a binding, or removed. Others may have done so, too. */
export const updateSubjects = <SomeBinding extends Binding>(
  store: BaseKubeObjectStore<SomeBinding>,
  binding: SomeBinding,
  subjects: readonly Subject[],
): Promise<SomeBinding> => {
  const added = differenceBy(subjects, binding.getSubjects(), getSubjectHash);
  const removed = differenceBy(binding.getSubjects(), subjects, getSubjectHash);

  return patchLatest(store, binding, (current) => {
    const staying = differenceBy(current.getSubjects(), removed, getSubjectHash);

    return { subjects: unionBy(staying, added, getSubjectHash) };
  });
};

export const removeSubjects = <SomeBinding extends Binding>(
  store: BaseKubeObjectStore<SomeBinding>,
  binding: SomeBinding,
  removed: Iterable<Subject>,
): Promise<SomeBinding> =>
  updateSubjects(store, binding, differenceBy(binding.getSubjects(), [...removed], getSubjectHash));
