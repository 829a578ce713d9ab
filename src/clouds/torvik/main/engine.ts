import { Agent } from "node:https";
import { make } from "#core/container/injectable.ts";
import { fetchInjectionToken, StatusCodeError } from "#core/fetch/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { adviceOnCertificates } from "#core/utilities/errors/plain-words.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import { hasStringProperty } from "#core/utilities/values/guards.ts";
import { getCAsInjectionToken } from "#storage/certificates/contracts.ts";
import type { CertificateResult } from "./certificates.ts";

/** Makes an agent that trusts a server by the system's authorities, or by this certificate alone. */
export const createTorvikHttpsAgentInjectable = make(
  "create-torvik-https-agent",
  (di) =>
    async ({ trustedBySystem, pemCert }: CertificateResult): Promise<Agent> => {
      const ca = trustedBySystem ? await di.inject(getCAsInjectionToken)() : [pemCert ?? ""];

      return new Agent({
        ...(ca && { ca: [...ca] }),
        // The top of what a server shows need not be an authority's own.
        ...(!trustedBySystem && { allowPartialTrustChain: true }),
      });
    },
);

type TokenAnswer = {
  readonly success: boolean;
  readonly authToken?: string;
  readonly error?: string;
};

const isAboutCertificates = (text: string) => /certificate|self-signed|issuer/i.test(text);

/** Gets a token of the engine for a user. All that is known of how the engine gives them is here. */
export const requestTorvikAuthTokenInjectable = make(
  "request-torvik-auth-token",
  (di) =>
    async ({
      clusterUrl,
      username,
      password,
      httpsAgent,
    }: {
      readonly clusterUrl: string;
      readonly username: string;
      readonly password: string;
      readonly httpsAgent: Agent;
    }): Promise<TokenAnswer> => {
      const answer = await di.inject(fetchInjectionToken)(
        new URL("/v1/auth/token", clusterUrl).href,
        {
          method: "POST",
          headers: { "content-type": "application/json" },
          body: JSON.stringify({ username, password }),
          agent: httpsAgent,
          // The password is for this server alone.
          redirect: "error",
        },
      );

      if (!answer.isOk) {
        const { error } = answer;
        // The user has approved the certificate himself, which no setting changes.
        const text = formatUnknownError(error).replace(adviceOnCertificates, "");

        if (error instanceof StatusCodeError) {
          return error.status === 401 ? { success: false } : { success: false, error: text };
        }

        return {
          success: false,
          error: isAboutCertificates(text)
            ? `${new URL(clusterUrl).host} shows another certificate than the one that was trusted, so your password was not sent. If this is right, remove the cluster and add it again. (${text})`
            : text,
        };
      }

      const body = await answer.value.json();

      return body.isOk && isObject(body.value) && hasStringProperty(body.value, "token")
        ? { success: true, authToken: body.value.token }
        : { success: false };
    },
);
