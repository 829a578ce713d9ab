/*
 * Checks that the survey service hears of a user, or is asked for a survey, only when surveys are
 * allowed. The real renderer feature runs in a test container, while the network, the user and the
 * frame are substituted. What the frame's post was called with shows what would have reached the
 * service.
 */
import { observable, runInAction } from "mobx";
import { expect, it, vi } from "vitest";
import { ostrelIdAccessTokenInjectionToken } from "#account/contracts.ts";
import {
  fetchUserInformationInjectionToken,
  onAuthenticatedInjectionToken,
} from "#core/account/contracts.ts";
import { fetchInjectionToken } from "#core/fetch/contracts.ts";
import { buildSettingInjectionToken } from "#core/platform/contracts.ts";
import { result } from "#core/utilities/results/result.ts";
import { openStrangersFrameInjectionToken } from "#shell/strangers-frames/contracts.ts";
import { machineIdInjectionToken } from "#storage/machine-id/contracts.ts";
import { substitute } from "#testing/overrides.ts";
import { getRendererDiForUnitTesting } from "#testing/substitute-containers.ts";
import { isSurveyEnabledInjectionToken, showSurveyByIdInjectionToken } from "./contracts.ts";
import { surveyRendererFeature } from "./page/feature.ts";

/**
 * Without a surveyId the substituted service fails each request.
 */
const start = ({ surveyId }: { readonly surveyId: string | undefined }) => {
  const di = getRendererDiForUnitTesting({ additionalFeatures: [surveyRendererFeature] });
  // Surveys start out forbidden; a test allows them by setting this box.
  const isEnabled = observable.box(false);
  const post = vi.fn();
  substitute(di, isSurveyEnabledInjectionToken, Promise.resolve(isEnabled) as never);
  substitute(di, ostrelIdAccessTokenInjectionToken, observable.box("token") as never);
  substitute(di, machineIdInjectionToken, Promise.resolve("some machine"));
  // Every build setting gets this one value, so the project id, the script address and the base
  // for the id are all present.
  substitute(di, buildSettingInjectionToken, "https://surveys.example");
  substitute(di, openStrangersFrameInjectionToken, () => ({ post, close: () => {} }));
  // Success is nested as in the real client: a result for the request, and inside it another for
  // the body.
  const fetchFromService = vi.fn(async (_address: string) =>
    surveyId ? result.ok({ json: async () => result.ok({ surveyId }) }) : result.error(new Error()),
  );
  substitute(di, fetchInjectionToken, fetchFromService as never);
  substitute(di, fetchUserInformationInjectionToken, async () =>
    result.ok({ username: "anna", email: "anna@ostrel.example" }),
  );

  const signIn = async () => {
    const [run] = await Promise.all(di.injectMany(onAuthenticatedInjectionToken));
    // Not awaited, because the handler stays pending while surveys are forbidden and the test
    // would hang. The short pause lets it get as far as it can.
    void run?.();
    await new Promise((resolve) => setTimeout(resolve, 10));
  };

  return { di, isEnabled, post, fetchFromService, signIn };
};

it("tells the service who has signed in, once the user allows surveys", async () => {
  const { isEnabled, post, fetchFromService, signIn } = start({ surveyId: "some-id" });
  await signIn();
  // The handler is still waiting for the setting, so not even the id was asked for.
  expect(fetchFromService).not.toHaveBeenCalled();

  runInAction(() => isEnabled.set(true));
  // Two posts: setProject from opening the frame, then identifyUser.
  await vi.waitFor(() => expect(post).toHaveBeenCalledTimes(2));

  // The space in "some machine" is encoded as a plus sign by the search parameters.
  expect(fetchFromService.mock.calls[0]?.[0]).toBe(
    "https://surveys.example/api/survey-id?anonymousId=some+machine",
  );
  expect(post.mock.calls).toMatchObject([
    [{ command: "setProject" }],
    [{ command: "identifyUser", args: [{ id: "some-id", username: "anna", cutoffDialog: true }] }],
  ]);
});

it("tells nobody who has signed in while the service does not answer", async () => {
  const { isEnabled, post, fetchFromService, signIn } = start({ surveyId: undefined });
  runInAction(() => isEnabled.set(true));
  await signIn();

  expect(fetchFromService).toHaveBeenCalledOnce();
  // Not even setProject was sent, as the frame is opened by the first command and there was none.
  expect(post).not.toHaveBeenCalled();
});

it("shows a survey only to who allows them, even by force", async () => {
  const { di, isEnabled, post } = start({ surveyId: "some-id" });
  const showSurvey = await di.inject(showSurveyByIdInjectionToken);
  showSurvey("how-is-it", { force: true });
  expect(post).not.toHaveBeenCalled();

  runInAction(() => isEnabled.set(true));
  showSurvey("how-is-it", { force: true });
  // Looks at the last call because setProject was posted before it.
  expect(post).toHaveBeenLastCalledWith({ command: "showForm", args: ["how-is-it", true] });
});
