/*
 * Holds the credentials of programs that sign in to Azure by a secret, in two in-memory maps keyed
 * by tenant id: one with ready credentials, one with the raw values behind them. The login fills
 * both and then announces the change. Two channel listeners answer from them, one whether a
 * credential is there, the other with the raw values.
 */
import type { TokenCredential } from "@azure/identity";
import { observable, runInAction } from "mobx";
import { getAzureCloudForAuthorityHost } from "#clouds/azure/known-clouds/contracts.ts";
import { provide } from "#core/container/injectable.ts";
import {
  getRequestChannelListenerInjectable,
  sendMessageToChannelInjectionToken,
} from "#core/messaging/contracts.ts";
import { result } from "#core/utilities/results/result.ts";
import {
  type AzureClientCredentials,
  clientCredentialsChangedChannel,
  getResolvedAzureCredentialsChannel,
  hasClientCredentialsChannel,
} from "../contracts.ts";
import {
  clientCredentialsCacheInjectionToken,
  getAzureCredentialConfigInjectionToken,
  loginWithClientCredentialsInjectionToken,
  rawClientCredentialsParamsCacheInjectionToken,
} from "./contracts.ts";
import { loadAzureIdentityInjectable } from "./kept-tokens.ts";

/**
 * With deep set to false, MobX keeps each credential as the very object that was put in, and
 * observes only the map itself.
 */
export const clientCredentialsCacheInjectable = provide(clientCredentialsCacheInjectionToken, () =>
  observable.map<string, TokenCredential>([], { deep: false }),
);

export const rawClientCredentialsParamsCacheInjectable = provide(
  rawClientCredentialsParamsCacheInjectionToken,
  () => observable.map<string, AzureClientCredentials>([], { deep: false }),
);

export const loginWithClientCredentialsInjectable = provide(
  loginWithClientCredentialsInjectionToken,
  (di) => async (tenantId, clientId, clientSecret, authorityHost) => {
    const { ClientSecretCredential } = await di.inject(loadAzureIdentityInjectable)();
    const credential = new ClientSecretCredential(
      tenantId,
      clientId,
      clientSecret,
      di.inject(getAzureCredentialConfigInjectionToken)(
        getAzureCloudForAuthorityHost(authorityHost),
      ),
    );

    // One action for both maps, so that observers don't run between the two writes. A second login
    // for the same tenant replaces both entries.
    runInAction(() => {
      di.inject(clientCredentialsCacheInjectionToken).set(tenantId, credential);
      di.inject(rawClientCredentialsParamsCacheInjectionToken).set(tenantId, {
        clientId,
        clientSecret,
        authorityHost,
      });
    });
    // Sent after the maps are filled, so a receiver that asks back finds the credential there.
    di.inject(sendMessageToChannelInjectionToken)(clientCredentialsChangedChannel, {
      tenantId,
      hasCredentials: true,
    });

    return credential;
  },
);

export const hasClientCredentialsHandlerInjectable = getRequestChannelListenerInjectable({
  channel: hasClientCredentialsChannel,
  getHandler:
    (di) =>
    async ({ tenantId }) => ({
      hasCredentials: di.inject(clientCredentialsCacheInjectionToken).has(tenantId),
    }),
});

export const getResolvedAzureCredentialsAnswer = getRequestChannelListenerInjectable({
  channel: getResolvedAzureCredentialsChannel,
  getHandler: (di) => async (tenantId) => {
    const credentials = di.inject(rawClientCredentialsParamsCacheInjectionToken).get(tenantId);

    // A missing entry is an expected case, as after a restart, so it is answered with an error
    // result and not by throwing.
    return credentials
      ? result.ok(credentials)
      : result.error(`The secret of the Azure organization ${tenantId} has not been entered`);
  },
});
