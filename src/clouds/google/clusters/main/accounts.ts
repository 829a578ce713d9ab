/*
 * Keeps the Google accounts and what is known about them while the application runs. Accounts are
 * persisted under a key that is also registered with the secret storage, whereas sign-in states
 * and listing failures live in memory only. The functions for saving and removing first await the
 * stored map and then change it in an action. The folder for a project's kubeconfigs is also
 * settled here, so that writing and removing use the same one.
 */
import { observable, runInAction } from "mobx";
import { removeCloudKubeconfigsInjectionToken } from "#clouds/accounts/main/contracts.ts";
import {
  type GkeAccount,
  type GkeAccountAuthState,
  gkeAccountAuthStatesInjectionToken,
  gkeAccountsStateInjectionToken,
  gkeProjectListingFailuresInjectionToken,
  gkeProjectsStateInjectionToken,
  persistGkeAccountInjectionToken,
  persistGkeProjectInjectionToken,
  removeGkeAccountFromStateInjectionToken,
  removeGkeProjectKubeconfigsInjectionToken,
} from "#clouds/google/contracts.ts";
import type { GkeErrorExplanation } from "#clouds/google/errors/contracts.ts";
import { getInjectable, provide } from "#core/container/injectable.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import { secretStorageKeyInjectionToken } from "#storage/secrets/contracts.ts";

const storageKey = "gke-accounts";

export const gkeAccountsAreSecretInjectable = getInjectable({
  id: "gke-accounts-are-secret",
  injectionToken: secretStorageKeyInjectionToken,
  // Has to be the first part of the path under which the accounts are persisted. Sharing the
  // constant keeps the two the same.
  instantiate: () => [storageKey],
});

export const gkeAccountsStateInjectable = provide(gkeAccountsStateInjectionToken, (di) =>
  di
    .inject(getPersistedInjectionToken)(
      [storageKey, "accounts"],
      observable.map<string, GkeAccount>([], { deep: false }),
      isObject,
    )
    .promise(),
);

export const persistGkeAccountInjectable = provide(
  persistGkeAccountInjectionToken,
  (di) => async (accountId, account) => {
    const accounts = await di.inject(gkeAccountsStateInjectionToken);
    // Replaces the whole object, even for an account that is known. Listings that are under way
    // compare by identity and see from this that the account has changed.
    runInAction(() => accounts.set(accountId, account));
  },
);

export const removeGkeAccountFromStateInjectable = provide(
  removeGkeAccountFromStateInjectionToken,
  (di) => async (accountId) => {
    const accounts = await di.inject(gkeAccountsStateInjectionToken);
    // Both go in one action, so no observer meets a state for an account that is gone.
    runInAction(() => {
      accounts.delete(accountId);
      di.inject(gkeAccountAuthStatesInjectionToken).delete(accountId);
    });
  },
);

/**
 * Starts empty after each launch. The project entities take a missing state as "ok", so the first
 * listing finds out whether the sign-in still holds.
 */
export const gkeAccountAuthStatesInjectable = provide(gkeAccountAuthStatesInjectionToken, () =>
  observable.map<string, GkeAccountAuthState>([], { deep: false }),
);

/**
 * Keyed by project, unlike the states above, which are keyed by account. A listing that succeeds
 * deletes its entry.
 */
export const gkeProjectListingFailuresInjectable = provide(
  gkeProjectListingFailuresInjectionToken,
  () => observable.map<string, GkeErrorExplanation>([], { deep: false }),
);

export const persistGkeProjectInjectable = provide(
  persistGkeProjectInjectionToken,
  (di) => async (projectId, project) => {
    const projects = await di.inject(gkeProjectsStateInjectionToken);
    runInAction(() => projects.set(projectId, project));
  },
);

/** Where the kubeconfigs of a project's clusters lie. */
export const getFolderOfGkeKubeconfigs = (projectId: string): readonly string[] => [
  "google",
  projectId,
];

/**
 * Takes away the folder of the project as a whole, so nobody has to know which clusters were
 * written there.
 */
export const removeGkeProjectKubeconfigsInjectable = provide(
  removeGkeProjectKubeconfigsInjectionToken,
  (di) => (projectId) =>
    di.inject(removeCloudKubeconfigsInjectionToken)(getFolderOfGkeKubeconfigs(projectId)),
);
