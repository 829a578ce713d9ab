import { runInAction } from "mobx";
import {
  azureReloadSignalsInjectionToken,
  signalReload,
} from "#clouds/azure/clusters/main/contracts.ts";
import { addAksOrganizationWithClientCredentialsChannel } from "#clouds/azure/contracts.ts";
import { getAzureCloudForAuthorityHost } from "#clouds/azure/known-clouds/contracts.ts";
import {
  authenticationRecordsInjectionToken,
  OrganizationAuthKind,
  organizationsStateInjectionToken,
} from "#clouds/azure/sign-in/contracts.ts";
import {
  forgetAzureTokensInjectionToken,
  getTenantsInjectionToken,
  loginWithClientCredentialsInjectionToken,
  persistOrganizationInjectionToken,
} from "#clouds/azure/sign-in/main/contracts.ts";
import { getRequestChannelListenerInjectable } from "#core/messaging/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { withTryForResult } from "#core/utilities/results/try-for-result.ts";
import { getOutcomes } from "./outcomes.ts";

export const addOrganizationAnswer = getRequestChannelListenerInjectable({
  channel: addAksOrganizationWithClientCredentialsChannel,
  getHandler: (di) => {
    const { succeed, fail } = getOutcomes(di, "aks-organization-add", {
      flow: "client-credentials",
    });

    /** Its secret takes the place of a sign-in, which nobody else may need. */
    const forgetSignInOf = async (tenantId: string) => {
      const organizations = await di.inject(organizationsStateInjectionToken);
      const records = await di.inject(authenticationRecordsInjectionToken);
      const auth = organizations.get(tenantId)?.auth;

      if (auth?.kind !== OrganizationAuthKind.SSO) {
        return;
      }

      const { authRecordId } = auth;
      const isShared = Array.from(organizations.values()).some(
        (other) =>
          other.tenantId !== tenantId &&
          other.auth.kind === OrganizationAuthKind.SSO &&
          other.auth.authRecordId === authRecordId,
      );

      if (!isShared) {
        runInAction(() => records.delete(authRecordId));
        await di.inject(forgetAzureTokensInjectionToken)(authRecordId);
      }
    };

    return async ({ tenantId, clientId, clientSecret, authorityHost }) => {
      if (!tenantId || !clientId || !clientSecret) {
        return fail(
          "Missing required parameters",
          "Missing required parameters to add AKS organization with client credentials.",
        );
      }

      const cloud = getAzureCloudForAuthorityHost(authorityHost);
      const credential = await di.inject(loginWithClientCredentialsInjectionToken)(
        tenantId,
        clientId,
        clientSecret,
        cloud.authorityHost,
      );
      const tenants = await withTryForResult(di.inject(getTenantsInjectionToken))(
        credential,
        cloud,
      );

      if (!tenants.isOk) {
        const { error } = tenants;

        return fail(
          `Failed to authenticate with Azure. Please verify your credentials. ${formatUnknownError(error)}`,
        );
      }

      const tenant = tenants.value.value.find((each) => each.tenantId === tenantId);

      if (!tenant) {
        return fail(`Tenant ${tenantId} not found. Please verify the tenant ID is correct.`);
      }

      await forgetSignInOf(tenantId);
      await di.inject(persistOrganizationInjectionToken)({
        tenantId,
        displayName: tenant.displayName,
        auth: { kind: OrganizationAuthKind.ClientCredentials },
      });
      signalReload(di.inject(azureReloadSignalsInjectionToken).organizations);

      return succeed();
    };
  },
});
