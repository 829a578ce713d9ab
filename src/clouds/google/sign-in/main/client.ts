/*
 * Makes the clients that talk to Google, and lists the projects an account can see. The listing
 * asks for a client with the account's refresh token, then follows the pages of the answer until
 * none is left.
 */
import type { GcpProject } from "#clouds/google/contracts.ts";
import { make, provide } from "#core/container/injectable.ts";
import { buildSettingInjectionToken } from "#core/platform/contracts.ts";
import { configuredProxyAgentInjectionToken } from "#settings/proxies/main/contracts.ts";
import {
  createGoogleClientInjectionToken,
  gkeOauthClientIdInjectionToken,
  gkeOauthClientSecretInjectionToken,
} from "./contracts.ts";

export const gkeOauthClientIdInjectable = provide(gkeOauthClientIdInjectionToken, (di) =>
  di.inject(buildSettingInjectionToken, "OSTREL_GOOGLE_CLIENT_ID"),
);

export const gkeOauthClientSecretInjectable = provide(gkeOauthClientSecretInjectionToken, (di) =>
  di.inject(buildSettingInjectionToken, "OSTREL_GOOGLE_CLIENT_SECRET"),
);

export const createGoogleClientInjectable = provide(
  createGoogleClientInjectionToken,
  (di) =>
    async ({ refreshToken, redirectUri } = {}) => {
      // Imported on demand, so the library is not loaded before a client is first needed.
      const { OAuth2Client } = await import("google-auth-library");
      // A new client for each call keeps the credentials of one account apart from those of
      // another.
      const client = new OAuth2Client({
        clientId: di.inject(gkeOauthClientIdInjectionToken),
        clientSecret: di.inject(gkeOauthClientSecretInjectionToken),
        ...(redirectUri && { redirectUri }),
        transporterOptions: { agent: di.inject(configuredProxyAgentInjectionToken) },
      });

      // A refresh token is enough: the library fetches an access token with it when a request
      // needs one. Without it the client starts with no credentials.
      if (refreshToken) {
        client.setCredentials({ refresh_token: refreshToken });
      }

      return client;
    },
);

type Page = { readonly projects?: readonly GcpProject[]; readonly nextPageToken?: string };

export const listGcpProjectsInjectable = make(
  "list-gcp-projects",
  (di) =>
    async (refreshToken: string): Promise<readonly GcpProject[]> => {
      const client = await di.inject(createGoogleClientInjectionToken)({ refreshToken });
      const projects: GcpProject[] = [];
      let pageToken: string | undefined;

      // The first request has no page token. If it returns the token "p2", the second sends "p2",
      // and an answer without a token ends the loop. A request that fails throws, so no partial
      // list is returned.
      do {
        const { data } = await client.request<Page>({
          url: "https://cloudresourcemanager.googleapis.com/v3/projects:search",
          params: { query: "state:ACTIVE", ...(pageToken && { pageToken }) },
        });
        // A page may lack its projects, which adds nothing and does not end the loop. A missing or
        // empty display name gives way to the id.
        projects.push(
          ...(data.projects ?? []).map(({ projectId, displayName }) => ({
            projectId,
            displayName: displayName || projectId,
          })),
        );
        pageToken = data.nextPageToken;
      } while (pageToken);

      return projects;
    },
);
