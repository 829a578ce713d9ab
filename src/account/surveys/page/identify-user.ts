/*
 * Tells the survey service who uses this installation. The id comes from the service in exchange
 * for the machine id, and is sent to the frame with the version, username and email. Two events
 * set this off: a sign-in, which waits until surveys are allowed, and a new access token, which is
 * ignored while they are not. Both check the setting themselves, because identifyUserInjectable
 * does not.
 */
import { reaction, when } from "mobx";
import { ostrelIdAccessTokenInjectionToken } from "#account/contracts.ts";
import {
  fetchUserInformationInjectionToken,
  onAuthenticatedInjectionToken,
} from "#core/account/contracts.ts";
import {
  afterApplicationIsLoadedInjectionToken,
  onClosingOfApplicationInjectionToken,
} from "#core/application/contracts.ts";
import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import { getInjectable, make, provide } from "#core/container/injectable.ts";
import { applicationWindowOnly } from "#core/container/window-only.ts";
import { fetchInjectionToken } from "#core/fetch/contracts.ts";
import {
  applicationVersionInjectionToken,
  appUserAgentInjectionToken,
  buildSettingInjectionToken,
  environmentVariableInjectionToken2,
} from "#core/platform/contracts.ts";
import { getTemporalStartableStoppable } from "#core/startables/contracts.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import { unwrapResultOr, unwrapResultOrUndefined } from "#core/utilities/results/unwrap-result.ts";
import { machineIdInjectionToken } from "#storage/machine-id/contracts.ts";
import { identifySurveyUserInjectionToken, isSurveyEnabledInjectionToken } from "../contracts.ts";
import { identifyRefinerUserInjectable } from "./survey-script.ts";

/** Gets the id by which the survey service knows this installation. */
export const fetchSurveyIdInjectable = make(
  "fetch-survey-id",
  (di) => async (): Promise<Result<string | undefined>> => {
    // An empty environment variable counts as none, so the build setting is used then.
    const base =
      di.inject(environmentVariableInjectionToken2, "SURVEY_API_URL").get() ||
      di.inject(buildSettingInjectionToken, "OSTREL_SURVEY_ID_ADDRESS");

    if (!base) {
      return result.error(new Error("This build knows no survey service"));
    }

    const address = new URL("/api/survey-id", base);
    address.searchParams.set("anonymousId", await di.inject(machineIdInjectionToken));

    const response = await di.inject(fetchInjectionToken)(address.href, {
      headers: { "User-Agent": di.inject(appUserAgentInjectionToken) },
    });

    if (!response.isOk) {
      return response;
    }

    // Reading the body gives a result of its own, which can fail although the request went well.
    const answer = await response.value.json();

    // An answer without a surveyId is still a success, with undefined as its value. A failed one
    // is passed on as it is.
    return answer.isOk
      ? result.ok((answer.value as { readonly surveyId?: string }).surveyId)
      : answer;
  },
);

export const identifyUserInjectable = provide(
  identifySurveyUserInjectionToken,
  async (di) => async () => {
    // Neither failure stops the identification: without user information the username and email
    // are undefined, and without an id it is "unknown".
    const user = unwrapResultOrUndefined(await di.inject(fetchUserInformationInjectionToken)());
    const id = unwrapResultOr(await di.inject(fetchSurveyIdInjectable)(), "unknown");

    di.inject(identifyRefinerUserInjectable)({
      id,
      appVersion: di.inject(applicationVersionInjectionToken),
      cutoffDialog: true,
      username: user?.username,
      email: user?.email,
    });
  },
);

export const identifyRefinerUserOnAuthenticatedInjectable = getInjectable({
  id: "identify-refiner-user-on-authenticated",
  injectionToken: onAuthenticatedInjectionToken,
  tags: [applicationWindowOnly],
  instantiate: (di) => async () => {
    const isEnabled = await di.inject(isSurveyEnabledInjectionToken);
    // Goes on at once if surveys are already allowed; otherwise it stays pending until the user
    // allows them, so whoever awaits this handler may wait for long.
    await when(() => isEnabled.get());

    // Asks for the id first, so that nothing is sent while the service fails to give one.
    // identifyUserInjectable then fetches it again for itself.
    if ((await di.inject(fetchSurveyIdInjectable)()).isOk) {
      await (await di.inject(identifySurveyUserInjectionToken))();
    }
  },
});

export const identifyUserOnAccessTokenChangeInjectable = getTemporalStartableStoppable({
  id: "identify-user-on-access-token-change",
  tags: [applicationWindowOnly],
  // The reaction does not run for the token that is there at the start, only for later changes,
  // and a token that was cleared is skipped. Its disposer is returned as the stopper.
  getStartAndGetStopper: (di) => () => {
    const accessToken = di.inject(ostrelIdAccessTokenInjectionToken);

    const identify = di.inject(withOrphanPromiseForInjectionToken)("identify-survey-user")(
      async () => {
        // Looks at the setting once for each new token and does not wait for it to change.
        if ((await di.inject(isSurveyEnabledInjectionToken)).get()) {
          await (await di.inject(identifySurveyUserInjectionToken))();
        }
      },
    );

    return reaction(
      () => accessToken.get(),
      (token) => {
        if (token) {
          identify();
        }
      },
    );
  },
  whenToStart: afterApplicationIsLoadedInjectionToken,
  whenToStop: onClosingOfApplicationInjectionToken,
});
