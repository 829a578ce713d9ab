/*
 * Answers a request for a cluster credential. The account ID from the command line leads to a
 * stored refresh token, a Google client trades that for an access token, and the token goes back
 * with an expiry time. Each step that finds nothing throws, and the error is put into words for
 * the terminal.
 */
import { getTokenStatus } from "#clouds/accounts/contracts.ts";
import { getTokenCommandInjectableBunch } from "#clouds/accounts/main/contracts.ts";
import { gkeAccountsStateInjectionToken, oauthUser } from "#clouds/google/contracts.ts";
import { gkeSignInAgainPrompt, isGkeSignInRequiredError } from "#clouds/google/errors/contracts.ts";
import { createGoogleClientInjectionToken } from "#clouds/google/sign-in/main/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";

/**
 * The expiry is counted from now and not read from Google's answer. 55 * 60,000 gives 3,300,000
 * ms.
 */
const lifetimeInMilliseconds = 55 * 60_000;

export const gkeTokenCommand = getTokenCommandInjectableBunch({
  use: "get-gke-token <account-id>",
  short: "Get GKE token",
  missing: ["Account ID not specified"],
  failure: "Failed to get GKE token",
  // A dead sign-in gets instructions, because repeating the command cannot revive it. Other errors
  // keep their own text.
  describeError: (error) =>
    isGkeSignInRequiredError(error)
      ? `the Google sign-in for this account has expired or been revoked and could not be refreshed. ${gkeSignInAgainPrompt} from the project in the Ostrel navigator (click it, or its "Sign in required" label), then reconnect to the cluster.`
      : formatUnknownError(error),
  getStatus:
    (di) =>
    async ([accountId = ""]) => {
      const account = (await di.inject(gkeAccountsStateInjectionToken)).get(accountId);

      if (!account) {
        throw new Error(`GKE account ${accountId} not found`);
      }

      if (account.authType !== oauthUser) {
        throw new Error(`GKE account ${accountId} is not an OAuth account`);
      }

      const client = await di.inject(createGoogleClientInjectionToken)({
        refreshToken: account.refreshToken,
      });
      const { token } = await client.getAccessToken();

      if (!token) {
        throw new Error("Failed to get GCP access token");
      }

      return getTokenStatus(token, new Date(Date.now() + lifetimeInMilliseconds));
    },
});
