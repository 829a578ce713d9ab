import { isObservableSet } from "mobx";
import { isDefined } from "#core/utilities/values/defined.ts";

type Hash = string | number;
export type ToHash<Member> = (member: Member) => Hash;

/** Where a set can take its members from. */
export type MemberSource<Member> = readonly Member[] | ReadonlySet<Member> | null | undefined;

const notImplemented = (): never => {
  throw new Error("Method not implemented.");
};

/** The base of the sets here, which differ in the map that holds the members. */
export abstract class HashedMembers<Member> implements Set<Member> {
  protected readonly members: Map<Hash, Member>;
  protected readonly toHash: ToHash<Member>;

  constructor(initial: Iterable<Member>, toHash: ToHash<Member>, members: Map<Hash, Member>) {
    this.members = members;
    this.toHash = toHash;

    for (const member of initial) {
      this.add(member);
    }
  }

  /** Takes over the members of another set or list. */
  abstract replace(source: MemberSource<Member>): this;

  /** Puts the member in the place of the one with the same hash, if there is one. */
  add(member: Member): this {
    this.members.set(this.toHash(member), member);

    return this;
  }

  delete(member: Member): boolean {
    return this.members.delete(this.toHash(member));
  }

  has(member: Member): boolean {
    return this.members.has(this.toHash(member));
  }

  /** Removes the member if it is there, and adds it if not. */
  toggle(member: Member): void {
    if (!this.delete(member)) {
      this.add(member);
    }
  }

  clear(): void {
    this.members.clear();
  }

  get size(): number {
    return this.members.size;
  }

  forEach(
    callback: (member: Member, sameMember: Member, set: Set<Member>) => void,
    thisArgument?: unknown,
  ): void {
    for (const member of this) {
      callback.call(thisArgument, member, member, this);
    }
  }

  [Symbol.iterator](): SetIterator<Member> {
    return this.members.values();
  }

  /** The members as they are now: the set may change while they are walked. */
  values(): SetIterator<Member> {
    return this.toJSON().values();
  }

  keys(): SetIterator<Member> {
    return this.values();
  }

  entries(): SetIterator<[Member, Member]> {
    return this.toJSON()
      .map((member): [Member, Member] => [member, member])
      .values();
  }

  toJSON(): Member[] {
    return [...this];
  }

  get [Symbol.toStringTag](): string {
    return "Set";
  }

  readonly union = notImplemented;
  readonly intersection = notImplemented;
  readonly difference = notImplemented;
  readonly symmetricDifference = notImplemented;
  readonly isSubsetOf = notImplemented;
  readonly isSupersetOf = notImplemented;
  readonly isDisjointFrom = notImplemented;
}

/** The members of a source, which may come from code that the type checker has not seen. */
export const membersOf = <Member>(
  source: NonNullable<MemberSource<Member>>,
  setName: string,
): readonly Member[] => {
  if (
    Array.isArray(source) ||
    source instanceof Set ||
    source instanceof HashedMembers ||
    isObservableSet(source)
  ) {
    return [...source];
  }

  throw new Error(`${setName}: Cannot initialize set from ${String(source)}`);
};

/**
 * A set that tells its members apart by a hash in place of their identity:
 *
 *     const subjects = new HashSet(bound, ({ kind, name }) => `${kind}/${name}`);
 */
export class HashSet<Member> extends HashedMembers<Member> {
  constructor(initial: Iterable<Member>, toHash: ToHash<Member>) {
    super(initial, toHash, new Map());
  }

  replace(source: MemberSource<Member>): this {
    if (isDefined(source)) {
      const members = membersOf(source, "HashSet");
      this.clear();

      for (const member of members) {
        this.add(member);
      }
    }

    return this;
  }
}
