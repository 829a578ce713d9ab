/*
 * Keeps the open modals as an ordered, observable list and turns the presenting of one into a
 * promise. Each modal gets an entry whose `respond` first takes it off the list and then settles
 * that promise.
 */
import { observable, runInAction } from "mobx";
import { make, provide } from "#core/container/injectable.ts";
import { type ModalToPresent, presentModalInjectionToken } from "./contracts.ts";

export type ModalStackEntry = ModalToPresent & {
  readonly id: string;
  /** Closes the modal. Only the first answer counts. */
  readonly respond: (answer?: unknown) => void;
};

/** The modals that are open in this window. The last one is on top. */
export const modalStackInjectable = make("modal-stack", () => {
  // Shallow, so that the components and inputs in the entries are not made observable themselves.
  const entries = observable.array<ModalStackEntry>([], { deep: false });

  return {
    entries,
    push: (entry: ModalStackEntry) =>
      runInAction(() => {
        entries.push(entry);
      }),
    remove: (id: string) =>
      runInAction(() => entries.replace(entries.filter((entry) => entry.id !== id))),
  };
});

export const presentModalInjectable = provide(presentModalInjectionToken, (di) => {
  const stack = di.inject(modalStackInjectable);
  let count = 0;

  return (modal) => {
    // The counter keeps two open modals of one kind apart: "rename-1", then "rename-2".
    const id = `${modal.kind}-${++count}`;
    const answer = Promise.withResolvers<unknown>();

    stack.push({
      ...modal,
      id,
      respond: (given) => {
        stack.remove(id);
        answer.resolve(given);
      },
    });

    return answer.promise;
  };
});
