/*
 * Keeps main's observable map of file problems and offers its entries to windows as a computed
 * list.
 */
import { computed, observable } from "mobx";
import { getComputedChannelObserverInjectable } from "#core/computed-channels/contracts.ts";
import { provide } from "#core/container/injectable.ts";
import { fileProblemsChannel, fileProblemsInjectionToken } from "../contracts.ts";

export const fileProblemsInjectable = provide(fileProblemsInjectionToken, () => observable.map());

export const fileProblemsObserver = getComputedChannelObserverInjectable(
  fileProblemsChannel,
  (di) => {
    const problems = di.inject(fileProblemsInjectionToken);

    // Spreading reads all entries as [path, problem] pairs, so any change of the map renews the
    // list.
    return computed(() => [...problems]);
  },
);
