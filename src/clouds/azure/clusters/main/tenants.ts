/*
 * Finds the tenants that the user's sign-ins reach, stores them as organizations, and lists the
 * subscriptions of a tenant. Both kinds of listing run through noteSignInNeededInjectable, which
 * keeps the shared set of ids that need a new sign-in; the status of an organization reads that
 * set. Tenants are refreshed from all authentication records at once, and the result is always
 * taken from the stored organizations, not from Azure's answers.
 */
import { runInAction } from "mobx";
import { getAzureCloudForAuthorityHost } from "#clouds/azure/known-clouds/contracts.ts";
import {
  type AzureAuthenticationRecord,
  type AzureOrganization,
  authenticationRecordsInjectionToken,
  OrganizationAuthKind,
  organizationsStateInjectionToken,
  removedOrganizationsStateInjectionToken,
} from "#clouds/azure/sign-in/contracts.ts";
import {
  azureSignInNeededInjectionToken,
  getAzureAccessInjectionToken,
  getAzureCredentialConfigInjectionToken,
  getInteractiveBrowserCredentialInjectionToken,
  getTenantsInjectionToken,
  listFromAzureInjectionToken,
  persistOrganizationInjectionToken,
} from "#clouds/azure/sign-in/main/contracts.ts";
import { make, provide } from "#core/container/injectable.ts";
import { logErrorInjectionToken, logInfoInjectionToken } from "#core/logging/contracts.ts";
import { kindOfError } from "#core/utilities/errors/errors.ts";
import {
  type AzureSubscription,
  listAzureSubscriptionsInjectionToken,
  refreshTenantsInjectionToken,
} from "./contracts.ts";

/** Does something by a sign-in or in a tenant, and notes whether the user has to sign in anew for it. */
export const noteSignInNeededInjectable = make("note-azure-sign-in-needed", (di) => {
  const signInNeeded = di.inject(azureSignInNeededInjectionToken);

  // The id is that of an authentication record or of a tenant, whichever the work depends on. The
  // outcome or the error passes through unchanged, so callers still have to handle failures
  // themselves.
  return async <Outcome>(id: string, work: () => Promise<Outcome>): Promise<Outcome> => {
    try {
      const outcome = await work();
      // Success lifts an earlier mark, and does nothing if there was none. The action is needed
      // because the code after an await no longer runs inside one.
      runInAction(() => signInNeeded.delete(id));

      return outcome;
    } catch (error) {
      // Only this kind of error sets the mark. Another failure, such as a lost connection, says
      // nothing about the sign-in and leaves the mark as it was.
      if (kindOfError(error) === "AuthenticationRequiredError") {
        runInAction(() => signInNeeded.add(id));
      }

      throw error;
    }
  };
});

export const refreshTenantsInjectable = provide(refreshTenantsInjectionToken, (di) => {
  const logError = di.inject(logErrorInjectionToken);
  const logInfo = di.inject(logInfoInjectionToken);
  const noteSignInNeeded = di.inject(noteSignInNeededInjectable);
  // Outlives the single refresh, so the cloud of an account is logged once and not every minute.
  const reported = new Set<string>();

  const listTenants = async (id: string, record: AzureAuthenticationRecord) => {
    const cloud = getAzureCloudForAuthorityHost(record.authority);

    if (!reported.has(id)) {
      reported.add(id);
      logInfo(
        `Azure cloud for account ${id}: authority ${cloud.authorityHost}, management ${cloud.managementEndpoint}`,
      );
    }

    const credential = await di.inject(getInteractiveBrowserCredentialInjectionToken)(
      di.inject(getAzureCredentialConfigInjectionToken)(cloud),
      record,
      true,
    );
    const { value } = await di.inject(getTenantsInjectionToken)(credential, cloud);

    return value;
  };

  return async () => {
    // Asked for at the start of each refresh. The maps are consulted again after the requests
    // below, when their content may have changed.
    const [records, organizations, removed] = await Promise.all([
      di.inject(authenticationRecordsInjectionToken),
      di.inject(organizationsStateInjectionToken),
      di.inject(removedOrganizationsStateInjectionToken),
    ]);

    // Forgets accounts that are gone, so one that comes back under the same id is logged again.
    // Entries of a Set may be deleted while it is iterated.
    for (const id of reported) {
      if (!records.has(id)) {
        reported.delete(id);
      }
    }

    /** One who is reached already stays with what reaches it. */
    const isReached = ({ auth }: AzureOrganization) =>
      auth.kind === OrganizationAuthKind.ClientCredentials || records.has(auth.authRecordId);

    // Catches its own errors, so one account that fails neither stops the others nor rejects the
    // Promise.all below.
    const refresh = async ([id, record]: readonly [string, AzureAuthenticationRecord]) => {
      try {
        for (const { tenantId, displayName } of await noteSignInNeeded(id, () =>
          listTenants(id, record),
        )) {
          // Looked up only after the tenants have arrived, to compare with what is stored now. A
          // tenant stored under record A stays there when record B finds it too, but moves to B
          // once A is gone. One added with client credentials is never taken over, and one the
          // user has removed isn't brought back.
          const stored = organizations.get(tenantId ?? "");

          // The user may have removed the sign-in in the meantime.
          if (
            tenantId &&
            records.has(id) &&
            !removed.has(tenantId) &&
            !(stored && isReached(stored))
          ) {
            await di.inject(persistOrganizationInjectionToken)({
              tenantId,
              displayName,
              auth: { kind: OrganizationAuthKind.SSO, authRecordId: id },
            });
          }
        }
      } catch (error) {
        logError(
          `Failed to fetch tenants for auth record ${id} (authority ${record.authority}):`,
          error,
        );
      }
    };

    await Promise.all(Array.from(records, refresh));

    // Includes organizations whose account couldn't be asked this time, so a failed request
    // doesn't make their rows vanish.
    return Array.from(organizations.values());
  };
});

export const listAzureSubscriptionsInjectable = provide(
  listAzureSubscriptionsInjectionToken,
  (di) => async (tenantId) => {
    const { credential, cloud, authRecordId } = await di.inject(getAzureAccessInjectionToken)(
      tenantId,
    );
    // The mark goes under the tenant id: an account may be in order while this one tenant demands
    // a new sign-in.
    const subscriptions = await di.inject(noteSignInNeededInjectable)(tenantId, () =>
      di.inject(listFromAzureInjectionToken)<AzureSubscription["subscription"]>(
        credential,
        cloud,
        "/subscriptions?api-version=2020-01-01",
      ),
    );

    // The id of the sign-in goes along because the entity source builds the id of the row from it.
    return subscriptions.map((subscription) => ({ subscription, authRecordId }));
  },
);
