import { action, observable } from "mobx";
import { getInjectable } from "#core/container/injectable.ts";
import {
  bumpReestablishWatchesSignalInjectionToken,
  reestablishWatchesSignalInjectionToken,
} from "./contracts.ts";

export const reestablishWatchesSignalInjectable = getInjectable({
  id: "reestablish-watches-signal",
  injectionToken: reestablishWatchesSignalInjectionToken,
  instantiate: () => observable.box(0),
});

export const bumpReestablishWatchesSignalInjectable = getInjectable({
  id: "bump-reestablish-watches-signal",
  injectionToken: bumpReestablishWatchesSignalInjectionToken,
  instantiate: (di) => {
    const signal = di.inject(reestablishWatchesSignalInjectionToken);

    return action(() => signal.set(signal.get() + 1));
  },
});
