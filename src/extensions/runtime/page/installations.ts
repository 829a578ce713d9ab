import { askAiFunctionOwnerInjectionToken } from "#core/ask-ai-functions/contracts.ts";
import type { Feature } from "#core/container/features/feature.ts";
import { make, provide } from "#core/container/injectable.ts";
import type { Disposer } from "#core/utilities/values/types.ts";
import {
  type ExtensionStore,
  extensionStoreInjectionToken,
  type RegisterFeatures,
} from "../contracts.ts";

export type Installation = {
  /** The extension's. */
  readonly name: string;
  readonly registerFeatures: RegisterFeatures;
  /** Whether what it brought is still in the container. */
  readonly isRegistered: () => boolean;
  /** What the extension exports, and its installation feature. There once its code has run. */
  readonly features: readonly Feature[];
  /** Takes its features out of the container, which also stops all that it started. */
  readonly withdraw: Disposer;
};

/** The extensions that this window has installed, by the paths of their `package.json`. */
export const installationsByExtensionInjectable = make(
  "installations-by-extension",
  () => new Map<string, Installation>(),
);

/** Runs the jobs of a key one after the other. What becomes of one is its caller's alone. */
export const oneInstallationAtATimeInjectable = make("one-installation-at-a-time", () => {
  const lastJobs = new Map<string, Promise<unknown>>();

  return <Outcome>(key: string, job: () => Promise<Outcome>): Promise<Outcome> => {
    const running = Promise.allSettled([lastJobs.get(key)]).then(job);
    lastJobs.set(key, running);

    const forget = () => {
      if (lastJobs.get(key) === running) {
        lastJobs.delete(key);
      }
    };
    running.then(forget, forget);

    return running;
  };
});

/** The store that has an extension, unless it came from elsewhere. */
export const findExtensionStoreInjectable = make(
  "find-extension-store",
  (di) =>
    async (packageJsonPath: string): Promise<ExtensionStore | undefined> => {
      for (const store of di.injectMany(extensionStoreInjectionToken)) {
        if (await store.has(packageJsonPath)) {
          return store;
        }
      }

      return undefined;
    },
);

export const askAiFunctionOwnerInjectable = provide(askAiFunctionOwnerInjectionToken, (di) => {
  const installations = di.inject(installationsByExtensionInjectable);

  return (scopeIds) =>
    Array.from(installations.values()).find(
      ({ isRegistered, features }) =>
        isRegistered() && features.some(({ id }) => scopeIds.includes(id)),
    );
});
