import { observable, runInAction } from "mobx";
import {
  HashedMembers,
  HashSet,
  type MemberSource,
  membersOf,
  type ToHash,
} from "#core/utilities/collections/hash-set.ts";
import { isDefined } from "#core/utilities/values/defined.ts";
import { replaceMembers } from "./observable-set.ts";

/** A `HashSet` whose readers are told of every change. */
export class ObservableHashSet<Member> extends HashedMembers<Member> {
  // By these MobX takes it for a set of its own.
  readonly interceptors_: readonly never[] = [];
  readonly changeListeners_: readonly never[] = [];

  constructor(initial: Iterable<Member>, toHash: ToHash<Member>) {
    super(initial, toHash, observable.map<string | number, Member>([], { deep: false }));
  }

  override toggle(member: Member): void {
    runInAction(() => super.toggle(member));
  }

  /** Members that stay keep their places, and their readers are told nothing. */
  replace(source: MemberSource<Member>): this {
    if (isDefined(source)) {
      replaceMembers(this, new HashSet(membersOf(source, "ObservableHashSet"), this.toHash));
    }

    return this;
  }

  override toString(): string {
    return "[object ObservableSet]";
  }
}
