/*
 * Connects Google Cloud projects to the account screens that clouds share: it lists them, opens
 * the sign-in dialog to add some, and asks before one is removed. The list comes straight from the
 * persisted map, so a project added or renamed elsewhere shows up without a reload.
 */
import { computed } from "mobx";
import { getCloudAccountsInjectableBunch, googleGkeCloud } from "#clouds/accounts/contracts.ts";
import { getAddingInNavigatorInjectableBunch } from "#clouds/accounts/page/contracts.ts";
import {
  gkeAddProjectPlaceholderKind,
  gkeProjectsPersistedInjectionToken,
  gkeRootKind,
} from "#clouds/google/contracts.ts";
import { openGoogleSignInModalInjectable } from "./add-modal.tsx";
import { askToRemoveGkeProjectInjectable } from "./removing.ts";

/** Each project is an account for screens that know no cloud by itself. */
export const gkeCloudAccounts = getCloudAccountsInjectableBunch({
  cloud: googleGkeCloud,
  accounts: {
    consumptions: [gkeProjectsPersistedInjectionToken],
    instantiate: (di) => () => {
      const projects = di.inject(gkeProjectsPersistedInjectionToken)();

      // While the persisted map has no value yet, the list is empty. Later it is worked out again
      // when an entry is added, replaced or deleted.
      return computed(() =>
        Array.from(projects.reactive.current() ?? [], ([id, { name }]) => ({ id, name })),
      );
    },
  },
  add: {
    instantiate: (di) => () => {
      const openModal = di.inject(openGoogleSignInModalInjectable)();

      // The opener's promise is dropped, as the caller waits for no outcome.
      return (uiOrigin) => void openModal(uiOrigin);
    },
  },
  remove: {
    instantiate: (di) => () => {
      const askToRemove = di.inject(askToRemoveGkeProjectInjectable)();

      return (account, uiOrigin) => void askToRemove(account, uiOrigin);
    },
  },
});

export const addingGkeProjects = getAddingInNavigatorInjectableBunch({
  cloud: googleGkeCloud,
  rootKind: gkeRootKind,
  placeholderKind: gkeAddProjectPlaceholderKind,
  label: "Add project",
});
