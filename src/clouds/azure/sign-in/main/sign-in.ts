/*
 * Signs the user in to Azure through the browser and stores what comes of it. The handlers for a
 * first sign-in and for a renewal both go through one function, which takes a turn, lets the
 * browser authenticate, lists the tenants and then writes tokens, record and flags in one action.
 * The cancel listener works on the same turns, whose signal ends the waiting. Until that last
 * action nothing is stored, so a failed or cancelled sign-in leaves the earlier records as they
 * were.
 */
import { once } from "node:events";
import type { AuthenticationRecord } from "@azure/identity";
import { observable, runInAction } from "mobx";
import { createSignInTurns } from "#clouds/accounts/main/contracts.ts";
import {
  type AzureCloud,
  getAzureCloudForAuthorityHost,
} from "#clouds/azure/known-clouds/contracts.ts";
import { getRandomIdInjectionToken } from "#core/basics/contracts.ts";
import { closeLink, createBrowserPage } from "#core/browser-pages/contracts.ts";
import { make, provide } from "#core/container/injectable.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import {
  getMessageChannelListenerInjectable,
  getRequestChannelListenerInjectable,
} from "#core/messaging/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { kindOfError } from "#core/utilities/errors/errors.ts";
import { result } from "#core/utilities/results/result.ts";
import {
  authenticationRecordsInjectionToken,
  azureSignInCancelled,
  cancelAzureSignInChannel,
  loginInteractiveBrowserDeviceChannel,
  reauthenticateChannel,
  removedOrganizationsStateInjectionToken,
} from "../contracts.ts";
import {
  azureSignInNeededInjectionToken,
  getAzureCredentialConfigInjectionToken,
  getStoredAuthRecordForTenantInjectionToken,
  getTenantsInjectionToken,
} from "./contracts.ts";
import {
  azureTokensUnderWayInjectable,
  keptAzureTokensInjectable,
  loadAzureIdentityInjectable,
} from "./kept-tokens.ts";

/**
 * Holds two sorts of ids side by side, those of home accounts and those of tenants. A sign-in
 * takes out both.
 */
export const azureSignInNeededInjectable = provide(azureSignInNeededInjectionToken, () =>
  observable.set<string>(),
);

export const azureSignInUnderWayInjectable = make("azure-sign-in-under-way", () =>
  createSignInTurns(azureSignInCancelled),
);

const rejectOnAbort = async (signal: AbortSignal): Promise<never> => {
  // A signal that has already aborted sends no further event, so waiting for one here would never
  // end.
  if (!signal.aborted) {
    await once(signal, "abort");
  }

  throw signal.reason;
};

const pages = {
  successMessage: createBrowserPage(
    "success",
    `<h1>You are signed in to Azure</h1>
<p>Go back to Ostrel. You can ${closeLink} this window.</p>`,
  ),
  errorMessage: createBrowserPage(
    "failure",
    `<h1>You are not signed in</h1>
<p>Go back to Ostrel to try again. You can ${closeLink} this window.</p>`,
  ),
};

type Options = {
  /** Where an earlier sign-in is renewed. */
  readonly tenantId?: string;
  /**
   * Only proposes an account in the browser. The user can still pick another one, which is why a
   * renewal also passes a check.
   */
  readonly loginHint?: string;
  /** Throws for an account that is not to be kept. */
  readonly check?: (record: AuthenticationRecord) => void;
};

/** Signs the user in by his browser. A new sign-in brings back the organizations that he had removed. */
export const signInToAzureInjectable = make("sign-in-to-azure", (di) => {
  const underWay = di.inject(azureTokensUnderWayInjectable);

  return async (cloud: AzureCloud, { tenantId, loginHint, check }: Options = {}) => {
    const turns = di.inject(azureSignInUnderWayInjectable);
    // This signal stands for the turn. It is what a cancellation aborts, and what is handed back
    // at the end.
    const signal = turns.begin();
    const { InteractiveBrowserCredential } = await di.inject(loadAzureIdentityInjectable)();
    const name = di.inject(getRandomIdInjectionToken)();
    // The random name links this attempt to its token cache: the credential gets the same name
    // below, and the entry is read back under it once the sign-in has worked.
    underWay.set(name, "");

    try {
      const credential = new InteractiveBrowserCredential({
        ...di.inject(getAzureCredentialConfigInjectionToken)(cloud),
        ...(tenantId && { tenantId }),
        ...(loginHint && { loginHint }),
        tokenCachePersistenceOptions: { enabled: true, name },
        browserCustomizationOptions: pages,
      });

      const signIn = async () => {
        const record = await credential.authenticate(cloud.managementScope);

        if (!record) {
          throw new Error("Azure has named no account");
        }

        // Comes before the tenants are asked for and before anything is written, so an account
        // that is refused changes nothing.
        check?.(record);
        const { value } = await di.inject(getTenantsInjectionToken)(credential, cloud);

        return { record, tenants: value };
      };

      // The signal doesn't reach the credential, so losing the race stops only the waiting. A
      // sign-in that finishes later in the browser has its result dropped, and its late rejection
      // counts as handled because the race has subscribed to it.
      const { record, tenants } = await Promise.race([signIn(), rejectOnAbort(signal)]);
      const [records, tokens, removed] = await Promise.all([
        di.inject(authenticationRecordsInjectionToken),
        di.inject(keptAzureTokensInjectable),
        di.inject(removedOrganizationsStateInjectionToken),
      ]);
      // The race no longer listens while the stores load, so a cancellation in that time shows
      // only here. After this line nothing awaits until the action is done, so none can come in
      // between.
      signal.throwIfAborted();
      const { authority, homeAccountId, username, clientId } = record;
      const known = records.get(homeAccountId);
      const signedIn = { authority, homeAccountId, username, clientId, tenantId: record.tenantId };

      runInAction(() => {
        tokens.set(homeAccountId, underWay.get(name) ?? "");
        // An account that is already known keeps its first tenant. If it is stored with tenant A
        // and is now renewed in tenant B, the record still says A, while the caller gets B.
        records.set(homeAccountId, { ...signedIn, ...(known && { tenantId: known.tenantId }) });
        const signInNeeded = di.inject(azureSignInNeededInjectionToken);
        signInNeeded.delete(homeAccountId);

        // One account can reach several tenants, and this sign-in serves them all, so the flag
        // goes from each.
        for (const { tenantId: found = "" } of tenants) {
          signInNeeded.delete(found);

          // A renewal names its tenant and leaves the removed organizations alone. Otherwise
          // signing in again to one would bring back others that the user has taken away.
          if (!tenantId) {
            removed.delete(found);
          }
        }
      });

      return signedIn;
    } finally {
      // Runs after success, failure and cancellation alike. The tokens have been copied under the
      // account's id by then, so the entry with the random name can go.
      underWay.delete(name);
      turns.end(signal);
    }
  };
});

/**
 * Turns a thrown value into a plain name and message, so that both handlers answer with a failed
 * result instead of rejecting.
 */
const toFailure = (error: unknown) =>
  result.error({ name: kindOfError(error), message: formatUnknownError(error) });

export const loginInteractiveBrowserAnswer = getRequestChannelListenerInjectable({
  channel: loginInteractiveBrowserDeviceChannel,
  getHandler: (di) => async (request) => {
    try {
      // The request may be missing altogether, and the lookup then gets undefined as the host.
      const cloud = getAzureCloudForAuthorityHost(request?.authorityHost);

      return result.ok(await di.inject(signInToAzureInjectable)(cloud));
    } catch (error) {
      di.inject(logErrorInjectionToken)("Failed to sign in to Azure", error);

      return toFailure(error);
    }
  },
});

export const reauthenticateAnswer = getRequestChannelListenerInjectable({
  channel: reauthenticateChannel,
  getHandler:
    (di) =>
    async ({ tenantId }) => {
      try {
        const stored = await di.inject(getStoredAuthRecordForTenantInjectionToken)(tenantId);

        // A renewal needs the stored record for the authority and the account, so without one the
        // user is sent to add the organization anew.
        if (stored.outcome !== "found") {
          throw new Error("Add the Azure organization again to sign in to it");
        }

        const { authority, homeAccountId, username } = stored.storedAuthRecord;
        await di.inject(signInToAzureInjectable)(getAzureCloudForAuthorityHost(authority), {
          tenantId,
          loginHint: username,
          // Compares the home account id and not the username, since the id is the key under which
          // records and tokens are stored. Throwing here makes the whole sign-in fail before it
          // writes.
          check: (record) => {
            if (record.homeAccountId !== homeAccountId) {
              throw new Error(`Sign in as ${username}, who has added this organization`);
            }
          },
        });

        return result.ok();
      } catch (error) {
        di.inject(logErrorInjectionToken)("Failed to sign in to Azure again", error);

        return toFailure(error);
      }
    },
});

export const cancelAzureSignInListener = getMessageChannelListenerInjectable({
  id: "cancel-azure-sign-in-listener",
  channel: cancelAzureSignInChannel,
  getHandler: (di) => () => di.inject(azureSignInUnderWayInjectable).cancel(),
});
