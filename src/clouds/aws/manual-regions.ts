import { observable, observe, runInAction } from "mobx";
import { make, provide } from "#core/container/injectable.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import {
  manualEksRegionsInjectionToken,
  manualEksRegionsRevisionInjectionToken,
} from "./contracts.ts";

export const persistedManualEksRegionsInjectable = make("persisted-manual-eks-regions", (di) =>
  di.inject(getPersistedInjectionToken)(
    ["aws-eks", "manual-regions"],
    observable.map<string, readonly string[]>([], { deep: false }),
    isObject,
  ),
);

export const manualEksRegionsInjectable = provide(manualEksRegionsInjectionToken, (di) =>
  di.inject(persistedManualEksRegionsInjectable).promise(),
);

export const manualEksRegionsReactiveInjectable = make(
  "manual-eks-regions-reactive",
  (di) => di.inject(persistedManualEksRegionsInjectable).reactive,
);

export const manualEksRegionsRevisionInjectable = provide(
  manualEksRegionsRevisionInjectionToken,
  (di) => {
    const revision = observable.box(0);

    void di
      .inject(manualEksRegionsInjectionToken)
      .then((regions) =>
        observe(regions, () => runInAction(() => revision.set(revision.get() + 1))),
      );

    return revision;
  },
);
