/*
 * Keeps the chosen projects in one persisted map, and gives that map to whoever awaits its
 * loading.
 */
import { observable } from "mobx";
import { provide } from "#core/container/injectable.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import {
  type GkeProject,
  gkeProjectsPersistedInjectionToken,
  gkeProjectsStateInjectionToken,
} from "./contracts.ts";

/**
 * The map is shallow: a project has to be replaced as a whole, as a change inside one would reach
 * no observer.
 */
export const gkeProjectsPersistedInjectable = provide(gkeProjectsPersistedInjectionToken, (di) =>
  di.inject(getPersistedInjectionToken)(
    ["gke", "projects"],
    observable.map<string, GkeProject>([], { deep: false }),
    isObject,
  ),
);

export const gkeProjectsStateInjectable = provide(gkeProjectsStateInjectionToken, (di) =>
  di.inject(gkeProjectsPersistedInjectionToken).promise(),
);
