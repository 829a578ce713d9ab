import { observable, runInAction } from "mobx";
import { expect, it } from "vitest";
import {
  requestFromChannelInjectionToken,
  sendMessageToChannelInjectionToken,
} from "#core/messaging/contracts.ts";
import { showApplicationWindowInjectionToken } from "#shell/windows/contracts.ts";
import { applicationWindowInjectionToken } from "#shell/windows/main/contracts.ts";
import { getOverrideOf, substitute } from "#testing/overrides.ts";
import { getMainDiForUnitTesting } from "#testing/substitute-containers.ts";
import { advanceFakeTime, useFakeTime } from "#testing/time.ts";
import { aiToolPublishingReportChannel } from "./contracts.ts";
import { aiToolPublishingMainFeature } from "./main/feature.ts";
import { publishInWindowInjectable } from "./main/publishing.ts";

it("waits for the user as long as his window shows what he is to publish", async () => {
  useFakeTime();
  const connectedPage = observable.box<object | undefined>({}, { deep: false });
  const di = getMainDiForUnitTesting({ additionalFeatures: [aiToolPublishingMainFeature] });
  substitute(di, applicationWindowInjectionToken, { connectedPage } as never);
  getOverrideOf(di, showApplicationWindowInjectionToken);
  const send = getOverrideOf(di, sendMessageToChannelInjectionToken);
  const report = di.inject(requestFromChannelInjectionToken);

  const publish = async () => {
    const publishing = di.inject(publishInWindowInjectable)("/backups", "claude");
    await advanceFakeTime(0);
    const [, request] = send.mock.lastCall as unknown as [unknown, { readonly requestId: string }];

    return { publishing, requestId: request.requestId };
  };

  const ignored = await publish();
  await advanceFakeTime(30_000);
  expect(await ignored.publishing).toBeUndefined();

  const taken = await publish();
  await report(aiToolPublishingReportChannel, { requestId: taken.requestId, status: "opened" });
  await advanceFakeTime(3_600_000);
  const outcome = { outcome: "published", name: "backups", version: "1.0.0" } as const;
  await report(aiToolPublishingReportChannel, {
    requestId: taken.requestId,
    status: "finished",
    outcome,
  });
  expect(await taken.publishing).toEqual(outcome);

  const lost = await publish();
  await report(aiToolPublishingReportChannel, { requestId: lost.requestId, status: "opened" });
  runInAction(() => connectedPage.set(undefined));
  expect(await lost.publishing).toBeUndefined();
});
