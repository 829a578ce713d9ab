/*
 * Bundles the injectables for signing in to Azure into two features, one for users in the browser
 * and one for programs with secrets. The second builds on the first, which brings the library
 * loader and the credential options that its login needs.
 */
import { utilityFeature } from "#core/basics/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { fetchFeature } from "#core/fetch/feature.ts";
import { httpServerFeature } from "#core/http-server/main/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { pacProxyAgentFeature } from "#settings/proxies/main/feature.ts";
import { azureSsoFeature } from "../feature.ts";
import * as browserAnswer from "./browser-answer.ts";
import * as clientCredentials from "./client-credentials.ts";
import * as credentials from "./credentials.ts";
import * as keptTokens from "./kept-tokens.ts";
import * as management from "./management.ts";
import * as signIn from "./sign-in.ts";

/** Signs users in to Azure, and keeps their tokens. */
export const azureSsoMainFeature = getFeature({
  id: "azure-sso-main",
  register: (di) =>
    registerInjectablesFromModules(di, [
      browserAnswer,
      credentials,
      keptTokens,
      management,
      signIn,
    ]),
  dependencies: [
    azureSsoFeature,
    fetchFeature,
    httpServerFeature,
    loggerFeature,
    pacProxyAgentFeature,
    utilityFeature,
  ],
});

/** Signs in programs by their secrets, which it keeps on no disk. */
export const azureClientCredentialsMainFeature = getFeature({
  id: "azure-client-credentials-main",
  // The access lookup in the first feature turns to the maps of this module when it finds no
  // sign-in record for a tenant.
  register: (di) => registerInjectablesFromModules(di, [clientCredentials]),
  dependencies: [azureSsoMainFeature],
});
