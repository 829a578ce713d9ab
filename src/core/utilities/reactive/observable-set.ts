import { type ObservableSet, observable, runInAction } from "mobx";

/** An observable set that leaves its members as they are. */
export const createObservableSet = <Member>(
  initial: Iterable<Member> = [],
  options?: { readonly name?: string },
): ObservableSet<Member> => observable.set([...initial], { ...options, deep: false });

/** Lets an observable set hold just these members. Those that stay keep their places. */
export const replaceObservableSet = <Member>(
  set: Set<Member>,
  members: Iterable<NoInfer<Member>>,
): void => replaceMembers(set, new Set(members));

/** As `replaceObservableSet`, for sets with an idea of their own of which members are the same. */
export const replaceMembers = <Member>(set: Set<Member>, next: ReadonlySet<Member>): void =>
  runInAction(() => {
    for (const member of [...set]) {
      if (!next.has(member)) {
        set.delete(member);
      }
    }

    for (const member of next) {
      set.add(member);
    }
  });

/** Removes the member if it is there, and adds it if not. */
export const toggle = <Member>(set: Set<Member>, member: NoInfer<Member>): void =>
  runInAction(() => {
    if (!set.delete(member)) {
      set.add(member);
    }
  });
