/*
 * Prepares the agent's manifest: it gathers the values for one space cluster, downloads the
 * template and renders it with them. The address of the template serves twice, for the download
 * and as the place where the agent finds updates. The token and the secret come from the platform,
 * so the space cluster must exist before the values are requested.
 */
import { ostrelPlatformConfigInjectionToken } from "#account/contracts.ts";
import {
  getClusterTokenInjectionToken,
  getQuarnSecretInjectionToken,
} from "#account/platform/contracts.ts";
import { gracefulApplicationCloseSignalInjectionToken } from "#core/application/contracts.ts";
import { make, provide } from "#core/container/injectable.ts";
import { fetchInjectionToken } from "#core/fetch/contracts.ts";
import { appUserAgentInjectionToken } from "#core/platform/contracts.ts";
import { backoffCallerInjectionToken } from "#core/timers/contracts.ts";
import { decodeJwt } from "#core/utilities/parsers/jwt.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import {
  getQuarnAgentInstallTemplateInjectionToken,
  getQuarnAgentTemplateOptionsInjectionToken,
  quarnAgentTemplateUrlInjectionToken,
} from "../contracts.ts";
import { renderQuarnAgentTemplate } from "../render-template.ts";

export const quarnAgentTemplateUrlInjectable = provide(
  quarnAgentTemplateUrlInjectionToken,
  (di) =>
    `${di.inject(ostrelPlatformConfigInjectionToken).apiEndpointURL}/quarn-agent/v2/quarn-agent.yml`,
);

export const downloadQuarnAgentTemplateInjectable = make(
  "download-quarn-agent-template",
  (di) => async (): Promise<string> => {
    // Up to four attempts are made, and the closing of the application ends them early.
    const response = unwrapResult(
      await di.inject(backoffCallerInjectionToken)(
        () =>
          di.inject(fetchInjectionToken)(di.inject(quarnAgentTemplateUrlInjectionToken), {
            headers: { "user-agent": di.inject(appUserAgentInjectionToken) },
          }),
        { signal: di.inject(gracefulApplicationCloseSignalInjectionToken), maxAttempts: 4 },
      ),
    );
    const template = unwrapResult(await response.text());

    // An empty body counts as a failed download, so that no empty manifest is rendered and
    // applied.
    if (!template) {
      throw new Error("Failed to download quarn agent template.");
    }

    return template;
  },
);

/**
 * The audience is typed as unknown because a JWT may hold a string or a list there.
 */
export const parseClusterTokenInjectable = make(
  "parse-cluster-token",
  () => (token: string) => decodeJwt<{ readonly aud?: unknown }>(token),
);

export const getQuarnAgentTemplateOptionsInjectable = provide(
  getQuarnAgentTemplateOptionsInjectionToken,
  (di) =>
    async ({ spaceClusterId: clusterId, spaceName }) => {
      const cluster = { spaceName, clusterId };
      const token = await di.inject(getClusterTokenInjectionToken)(cluster);
      const quarnToken = await di.inject(getQuarnSecretInjectionToken)(cluster);

      // The relay's address is the audience of the cluster token. Turning it into a string also
      // makes a list with one entry into just that entry.
      return {
        quarnUrl: String(di.inject(parseClusterTokenInjectable)(token).aud),
        clusterId,
        quarnToken,
        spaceName,
        autoUpdateUrl: di.inject(quarnAgentTemplateUrlInjectionToken),
      };
    },
);

/**
 * The template is downloaded anew for each installation, so nothing is kept here between two
 * calls.
 */
export const getQuarnAgentInstallTemplateInjectable = provide(
  getQuarnAgentInstallTemplateInjectionToken,
  (di) => async (options) =>
    renderQuarnAgentTemplate(await di.inject(downloadQuarnAgentTemplateInjectable)(), options),
);
