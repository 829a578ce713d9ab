/*
 * Decorates the start of the application in a window so that it first waits for main. The request
 * to main is answered only once main has loaded, and the environment in the answer is taken over
 * before the original start runs. If the request fails, the start fails with it and never gets to
 * loading.
 */
import { startApplicationInjectionToken } from "#core/application/contracts.ts";
import { instantiationDecoratorToken } from "#core/container/extension-tokens.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import { environmentVariableAccessInjectionToken } from "#core/platform/contracts.ts";
import { applicationHasLoadedChannel } from "../contracts.ts";

export const waitUntilMainHasLoadedInjectable = make("wait-until-main-has-loaded", (di) => {
  const requestFromChannel = di.inject(requestFromChannelInjectionToken);
  const environment = di.inject(environmentVariableAccessInjectionToken);

  return async (): Promise<void> => {
    const answer = await requestFromChannel(applicationHasLoadedChannel);
    // Merges: with LANG=en and OWN=yes here, an answer of LANG=fi gives LANG=fi and OWN=yes.
    environment.update(answer.environment);
  };
});

export const startApplicationOnceMainHasLoadedInjectable = getInjectable({
  id: "start-application-once-main-has-loaded",
  injectionToken: instantiationDecoratorToken.for(startApplicationInjectionToken),
  instantiate: () => (instantiate) => (di) => {
    const waitUntilMainHasLoaded = di.inject(waitUntilMainHasLoadedInjectable);
    // Only builds the start; nothing of it runs until main has answered.
    const start = instantiate(di);

    return async () => {
      await waitUntilMainHasLoaded();
      await start();
    };
  },
});
