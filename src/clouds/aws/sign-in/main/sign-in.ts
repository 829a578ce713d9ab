/*
 * Signs users in by the device authorization flow of AWS, and finds the region of a portal. To
 * begin a sign-in, a client is registered, the portal is asked for a code, the browser is opened,
 * and polling for the token goes on in the background. The state is the one current sign-in:
 * beginning another aborts it, waiting follows its token, and cancelling aborts its polling. The
 * search for a region uses the same first requests only to see which region accepts the portal, so
 * it never touches the current sign-in.
 */
import {
  type AwsSsoSignIn,
  findSsoRegionInjectable,
  listAwsRegionsInjectable,
} from "#clouds/aws/contracts.ts";
import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { openLinkInBrowserInjectionToken } from "#core/desktop-operations/contracts.ts";
import { productNameInjectable } from "#core/platform/contracts.ts";
import { implement } from "#core/shared-functions/contracts.ts";
import { delayInjectionToken } from "#core/timers/contracts.ts";
import { createAbortError, kindOfError } from "#core/utilities/errors/errors.ts";
import { noop } from "#core/utilities/values/defined.ts";
import { getSsoClientOptionsInjectable, keepSignInInjectable } from "./kept-sign-ins.ts";

/** Where users sign in, and the region that it lives in. */
type SsoPortal = { readonly startUrl: string; readonly ssoRegion: string };

/**
 * Limits the whole search, not each request, as all attempts share one signal.
 */
const timeToFindRegion = 15_000;

/** Asks a portal for a sign-in. Rejects where there is no such portal. */
export const requestSignInInjectable = make("request-aws-sso-sign-in", (di) => {
  const clientName = di.inject(productNameInjectable);

  return async ({ startUrl, ssoRegion }: SsoPortal, abortSignal?: AbortSignal) => {
    const { RegisterClientCommand, SSOOIDCClient, StartDeviceAuthorizationCommand } = await import(
      "@aws-sdk/client-sso-oidc"
    );
    const client = new SSOOIDCClient(di.inject(getSsoClientOptionsInjectable)(ssoRegion));
    const options = abortSignal ? { abortSignal } : {};

    // The id and secret from this registration are needed by the next request and again when the
    // token is asked for, so they are returned with the client.
    const { clientId, clientSecret } = await client.send(
      new RegisterClientCommand({ clientName, clientType: "public" }),
      options,
    );
    const authorization = await client.send(
      new StartDeviceAuthorizationCommand({ clientId, clientSecret, startUrl }),
      options,
    );

    return { client, clientId, clientSecret, ...authorization };
  };
});

/** The sign-in that the user is to confirm in his browser. There is one at a time. */
export const signInInjectable = make("aws-sso-sign-in", (di) => {
  const delay = di.inject(delayInjectionToken);
  // Where that fails, the user can still go there by himself.
  const openLink = di.inject(withOrphanPromiseForInjectionToken)("open-aws-sign-in")(
    di.inject(openLinkInBrowserInjectionToken),
  );
  let current:
    | {
        readonly portal: SsoPortal;
        readonly accessToken: Promise<string>;
        readonly controller: AbortController;
      }
    | undefined;

  const begin = async (portal: SsoPortal): Promise<AwsSsoSignIn> => {
    // Stops the polling for the earlier sign-in, so whoever still waits for it gets a rejection.
    current?.controller.abort(createAbortError());

    const { CreateTokenCommand } = await import("@aws-sdk/client-sso-oidc");
    const asked = await di.inject(requestSignInInjectable)(portal);
    // Polls every 5 seconds unless AWS names another interval.
    const { client, clientId, clientSecret, deviceCode, interval = 5 } = asked;
    const { userCode = "", verificationUriComplete: verificationUri = "" } = asked;
    const controller = new AbortController();

    const waitForToken = async () => {
      // Has no condition of its own: it ends when a token arrives, on an abort or on an error that
      // isn't part of the waiting.
      for (let seconds = interval; ; ) {
        await delay(seconds * 1000, controller.signal);
        // Sends no further request after an abort, however the delay ended.
        controller.signal.throwIfAborted();

        try {
          const { accessToken = "", expiresIn = 0 } = await client.send(
            new CreateTokenCommand({
              clientId,
              clientSecret,
              deviceCode,
              grantType: "urn:ietf:params:oauth:grant-type:device_code",
            }),
            { abortSignal: controller.signal },
          );
          // Kept before the token is returned, because those who wait for it renew credentials
          // from the kept sign-in right afterwards. The lifetime comes in seconds: 3600 gives an
          // expiration 3,600,000 ms from now.
          await di.inject(keepSignInInjectable)(portal.startUrl, {
            accessToken,
            expiration: Date.now() + expiresIn * 1000,
          });

          return accessToken;
        } catch (error) {
          // The longer pause stays for all later rounds: from 5 seconds it grows to 10, then to
          // 15. A user who hasn't confirmed yet just leads to another round at the same pace.
          if (kindOfError(error) === "SlowDownException") {
            seconds += 5;
          } else if (kindOfError(error) !== "AuthorizationPendingException") {
            throw error;
          }
        }
      }
    };

    // Not awaited, so that the user gets the code while the polling runs.
    const accessToken = waitForToken();
    // Whoever waits for it hears of it.
    accessToken.catch(noop);
    current = { portal, accessToken, controller };
    openLink(verificationUri);

    return { verificationUri, userCode };
  };

  return {
    begin,
    /** Resolves once the user has confirmed it. */
    wait: async () => {
      if (!current) {
        throw createAbortError();
      }

      return { ...current.portal, accessToken: await current.accessToken };
    },
    cancel: () => current?.controller.abort(createAbortError()),
  };
});

export const findSsoRegionImplementation = implement(findSsoRegionInjectable, (di) => {
  const requestSignIn = di.inject(requestSignInInjectable);

  return async (startUrl) => {
    const regions = (await di.inject(listAwsRegionsInjectable)()).map(({ id }) => id);
    // Compares whole parts of the host name, so "ssoins-1234.portal.eu-north-1.app.aws" gives
    // "eu-north-1" without a request. An address that can't be parsed gives null and goes on to
    // the search below.
    const named = URL.parse(startUrl)
      ?.hostname.split(".")
      .find((part) => regions.includes(part));

    if (named) {
      return named;
    }

    // Only the region that a portal lives in knows it.
    const found = new AbortController();
    const signal = AbortSignal.any([found.signal, AbortSignal.timeout(timeToFindRegion)]);
    // All regions are asked at once; an attempt counts only if both requests of the sign-in
    // succeed.
    const attempts = regions.map(async (ssoRegion) => {
      await requestSignIn({ startUrl, ssoRegion }, signal);

      return ssoRegion;
    });

    try {
      // The first region to accept wins. Only when all have failed, or there are none, does this
      // reject and the answer become undefined. The await is needed: without it, the catch would
      // miss the rejection and the abort below would come too early.
      return await Promise.any(attempts);
    } catch {
      return undefined;
    } finally {
      // Ends the requests still running. Their rejections are already handled by Promise.any.
      found.abort();
    }
  };
});
