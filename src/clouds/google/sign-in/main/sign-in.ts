/*
 * Carries a Google sign-in from the user's request to a list of projects, and lets another message
 * cancel it. Each sign-in takes a signal from the shared turns object, runs the browser flow with
 * it, gives it back, and then lists projects with the new refresh token. A failed flow is thrown
 * to the caller, but a failed listing is not: the account is returned with no projects and the
 * reason. Each outcome is also told to telemetry.
 */
import { createSignInTurns } from "#clouds/accounts/main/contracts.ts";
import {
  gkeOauthAuthorizationUrlChannel,
  gkeOauthLoginCancelChannel,
} from "#clouds/google/contracts.ts";
import {
  categorizeGkeError,
  describeGkeError,
  gkeOauthCancelledMessage,
} from "#clouds/google/errors/contracts.ts";
import { make, provide } from "#core/container/injectable.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import {
  getMessageChannelListenerInjectable,
  sendMessageToChannelInjectionToken,
} from "#core/messaging/contracts.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { withTryForResult } from "#core/utilities/results/try-for-result.ts";
import { listGcpProjectsInjectable } from "./client.ts";
import { signInWithGoogleInjectionToken } from "./contracts.ts";
import { runGkeOauthFlowInjectable } from "./flow.ts";

/**
 * Injected by both the sign-in and the cancel listener, so that a cancel message can reach a
 * sign-in that is still running.
 */
export const gkeOauthLoginInProgressInjectable = make("gke-oauth-login-in-progress", () =>
  createSignInTurns(gkeOauthCancelledMessage),
);

export const signInWithGoogleInjectable = provide(signInWithGoogleInjectionToken, (di) => {
  const listGcpProjects = di.inject(listGcpProjectsInjectable);
  const runGkeOauthFlow = di.inject(runGkeOauthFlowInjectable);
  const tell = di.inject(tellTelemetryInjectionToken);
  // Leaves the params key out altogether when there are none, rather than sending it as undefined.
  const tellOf = (action: string, params?: Readonly<Record<string, unknown>>) =>
    tell({ name: "gke-sso-login", action, userInteraction: true, ...(params && { params }) });

  return async ({ redirectUri } = {}) => {
    tellOf("initiated");
    const gkeOauthLoginInProgress = di.inject(gkeOauthLoginInProgressInjectable);
    const signal = gkeOauthLoginInProgress.begin();
    const signedIn = await runGkeOauthFlow({
      redirectUri,
      signal,
      onAuthorizationUrl: (url) =>
        di.inject(sendMessageToChannelInjectionToken)(gkeOauthAuthorizationUrlChannel, url),
    });
    // No finally is needed around the flow, because it reports failures as a result instead of
    // rejecting.
    gkeOauthLoginInProgress.end(signal);

    if (!signedIn.isOk) {
      // Takes the error out, so that telemetry gets its category, waitedMs and callbackSeen, but
      // not the error itself.
      const { error, ...params } = signedIn.error;
      const errorCategory = categorizeGkeError(error);

      if (errorCategory === "cancelled") {
        tellOf("cancelled", params);
      } else {
        tellOf("failure", { errorCategory, ...params });
      }

      throw error;
    }

    const listed = await withTryForResult(listGcpProjects)(signedIn.value.refreshToken);

    if (listed.isOk) {
      tellOf("success");

      return { ...signedIn.value, projects: listed.value, projectsListing: { kind: "ok" } };
    }

    const { error } = listed;
    const reason = categorizeGkeError(error);
    di.inject(logErrorInjectionToken)(`Failed to list GCP projects: ${formatUnknownError(error)}`);
    // Still counted as a success, since the user does hold valid tokens; the params tell it apart
    // from a sign-in whose projects were listed.
    tellOf("success", { projectsListing: "failed", reason });

    return {
      ...signedIn.value,
      projects: [],
      projectsListing: { kind: "failed", reason, message: describeGkeError(error) },
    };
  };
});

export const cancelGoogleSignInListener = getMessageChannelListenerInjectable({
  id: "cancel-google-sign-in-listener",
  channel: gkeOauthLoginCancelChannel,
  // The turns object is looked up when a message arrives, not when the listener is set up.
  getHandler: (di) => () => di.inject(gkeOauthLoginInProgressInjectable).cancel(),
});
