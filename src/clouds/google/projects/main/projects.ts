/*
 * Answers the requests to sign in to Google and to add, rename or remove projects. A first sign-in
 * stays in memory until its account adds projects, whereas an account that is already kept gets
 * its new token persisted at once. Both ways, and signing in again, end in one helper that
 * persists the account and marks it as working. Projects refer to their account by id, and
 * removing the last project of an account removes the account too.
 */
import { runInAction } from "mobx";
import {
  type GkeAccount,
  gkeAccountAuthStatesInjectionToken,
  gkeAccountsStateInjectionToken,
  gkeAddProjectChannel,
  gkeOauthLoginChannel,
  gkeProjectListingFailuresInjectionToken,
  gkeProjectsStateInjectionToken,
  gkeReauthenticateChannel,
  gkeRemoveProjectChannel,
  gkeRenameProjectChannel,
  oauthUser,
  persistGkeAccountInjectionToken,
  persistGkeProjectInjectionToken,
  recordGkeAccountAuthState,
  removeGkeAccountFromStateInjectionToken,
  removeGkeProjectKubeconfigsInjectionToken,
} from "#clouds/google/contracts.ts";
import { explainGkeError } from "#clouds/google/errors/contracts.ts";
import { signInWithGoogleInjectionToken } from "#clouds/google/sign-in/main/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { getRequestChannelListenerInjectable } from "#core/messaging/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { result } from "#core/utilities/results/result.ts";
import { withTryForFormalError } from "#core/utilities/results/try-for-result.ts";

/** The accounts that have signed in, by their ids, of whom nothing is kept before they add a project. */
export const newGkeAccountsInjectable = make(
  "new-gke-accounts",
  () => new Map<string, GkeAccount>(),
);

/** Keeps a sign-in that works. The clusters of its projects come back by themselves. */
export const keepGkeAccountInjectable = make(
  "keep-gke-account",
  (di) => async (accountId: string, account: GkeAccount) => {
    // Persisting comes first: should it throw, the account is not marked as working with a token
    // that was not stored.
    await di.inject(persistGkeAccountInjectionToken)(accountId, account);
    recordGkeAccountAuthState(di.inject(gkeAccountAuthStatesInjectionToken), accountId, {
      kind: "ok",
    });
  },
);

export const loginAnswer = getRequestChannelListenerInjectable({
  channel: gkeOauthLoginChannel,
  getHandler: (di) => {
    const signInWithGoogle = di.inject(signInWithGoogleInjectionToken);

    // What throws in here, be it the sign-in or the persisting, becomes a failed result explained
    // for the dialog.
    return withTryForFormalError(async () => {
      const { accountId, refreshToken, projects, projectsListing } = await signInWithGoogle();
      const account = { authType: oauthUser, refreshToken };

      // A known account must take the new token now, since the user may close the dialog without
      // adding a project. An unknown one only waits in memory, where a second sign-in replaces the
      // first.
      if ((await di.inject(gkeAccountsStateInjectionToken)).has(accountId)) {
        await di.inject(keepGkeAccountInjectable)(accountId, account);
      } else {
        di.inject(newGkeAccountsInjectable).set(accountId, account);
      }

      // The refresh token is left out of the answer. A later request to add projects names the
      // account by its id, and the token is looked up here.
      return { accountId, projects, projectsListing };
    }, explainGkeError);
  },
});

export const reauthenticateAnswer = getRequestChannelListenerInjectable({
  channel: gkeReauthenticateChannel,
  getHandler: (di) =>
    withTryForFormalError(async ({ accountId }: { readonly accountId: string }) => {
      const signedIn = await di.inject(signInWithGoogleInjectionToken)();

      // The user may pick another account in the browser. Its token must not be stored under this
      // id, so nothing is persisted then.
      if (signedIn.accountId !== accountId) {
        throw new Error(`Sign in as ${accountId}, who has added this project`);
      }

      await di.inject(keepGkeAccountInjectable)(accountId, {
        authType: oauthUser,
        refreshToken: signedIn.refreshToken,
      });

      return undefined;
    }, explainGkeError),
});

export const addProjectAnswer = getRequestChannelListenerInjectable({
  channel: gkeAddProjectChannel,
  getHandler:
    (di) =>
    async ({ accountId, projects }) => {
      const newAccounts = di.inject(newGkeAccountsInjectable);
      const account = newAccounts.get(accountId);

      // The account is persisted before its projects, so that none of them refers to an account
      // that is not kept. It leaves the memory last: if persisting throws, it is still there for
      // another try.
      if (account) {
        await di.inject(keepGkeAccountInjectable)(accountId, account);
        newAccounts.delete(accountId);
      } else if (!(await di.inject(gkeAccountsStateInjectionToken)).has(accountId)) {
        return result.error(new Error(`${accountId} has not signed in`));
      }

      for (const { projectId, displayName } of projects) {
        await di.inject(persistGkeProjectInjectionToken)(projectId, {
          accountId,
          name: displayName,
        });
      }

      return result.ok();
    },
});

export const renameProjectAnswer = getRequestChannelListenerInjectable({
  channel: gkeRenameProjectChannel,
  getHandler:
    (di) =>
    async ({ projectId, newName }) => {
      const project = (await di.inject(gkeProjectsStateInjectionToken)).get(projectId);

      // An empty name is refused in the same way as an unknown project.
      if (!project || !newName) {
        return result.error(new Error("A project and its new name must be provided"));
      }

      // The copy keeps the project's account, and only the name changes.
      await di.inject(persistGkeProjectInjectionToken)(projectId, { ...project, name: newName });

      return result.ok();
    },
});

export const removeProjectAnswer = getRequestChannelListenerInjectable({
  channel: gkeRemoveProjectChannel,
  getHandler:
    (di) =>
    async ({ projectId }) => {
      const projects = await di.inject(gkeProjectsStateInjectionToken);
      const project = projects.get(projectId);

      if (!project) {
        return result.error(new Error(`Google Cloud project ${projectId} not found`));
      }

      // One action covers both deletions, so observers never see a listing failure whose project
      // is gone.
      runInAction(() => {
        projects.delete(projectId);
        di.inject(gkeProjectListingFailuresInjectionToken).delete(projectId);
      });

      const { accountId } = project;

      // This must run after the deletion, or the project would count as a user of its own account.
      // With projects a and b of one account, removing a still finds b and keeps the account;
      // removing b then finds none and drops it.
      if (!Array.from(projects.values()).some((other) => other.accountId === accountId)) {
        await di.inject(removeGkeAccountFromStateInjectionToken)(accountId);
      }

      const removed = await di.inject(removeGkeProjectKubeconfigsInjectionToken)(projectId);

      return removed.isOk
        ? result.ok()
        : result.error(new Error(formatUnknownError(removed.error)));
    },
});
