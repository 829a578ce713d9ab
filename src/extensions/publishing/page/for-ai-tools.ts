import {
  aiToolPublishingReportChannel,
  aiToolPublishingRequestChannel,
  type PublishingOutcome,
} from "#assistant/extension-publishing/contracts.ts";
import { joinPathsInjectionToken } from "#core/basics/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { applicationWindowOnly } from "#core/container/window-only.ts";
import {
  getMessageChannelListenerInjectable,
  requestFromChannelInjectionToken,
} from "#core/messaging/contracts.ts";
import { extensionGovernanceInjectionToken } from "#extensions/governance/contracts.ts";
import { noPublishing } from "#extensions/local/page/contracts.ts";
import { pathExistsInjectable } from "#storage/file-system/contracts.ts";
import { type AttemptEnd, openPublishExtensionModalInjectable } from "./dialog.tsx";

/** Opens Publish for the folder that an AI tool names, and gives what becomes of it. */
export const publishForAiToolInjectable = make(
  "publish-extension-for-ai-tool",
  (di) =>
    async (directory: string): Promise<PublishingOutcome> => {
      if (!di.inject(extensionGovernanceInjectionToken).publishingAllowed.get()) {
        return { outcome: "failed", reason: noPublishing };
      }

      const packageJsonPath = di.inject(joinPathsInjectionToken)(directory, "package.json");

      if (!(await di.inject(pathExistsInjectable)(packageJsonPath))) {
        return {
          outcome: "failed",
          reason: `${directory} holds no extension: it has no package.json.`,
        };
      }

      let end: AttemptEnd | undefined;
      await di.inject(openPublishExtensionModalInjectable)({
        packageJsonPath,
        uiOrigin: "ai-tool",
        // The user may try again after a failure.
        onAttemptEnded: (ended) => {
          end = ended;
        },
      });

      if (!end) {
        return { outcome: "dismissed" };
      }

      return end.published
        ? { outcome: "published", name: end.name, version: end.version }
        : { outcome: "failed", reason: end.reason };
    },
);

export const publishingRequestListenerInjectable = getMessageChannelListenerInjectable({
  id: "publish-for-ai-tool",
  channel: aiToolPublishingRequestChannel,
  tags: [applicationWindowOnly],
  getHandler:
    (di) =>
    async ({ requestId, directory }) => {
      const report = di.inject(requestFromChannelInjectionToken);
      const outcome = di.inject(publishForAiToolInjectable)(directory);
      await report(aiToolPublishingReportChannel, { requestId, status: "opened" });
      await report(aiToolPublishingReportChannel, {
        requestId,
        status: "finished",
        outcome: await outcome,
      });
    },
});
