/*
 * Answers an AI tool that wants a folder published, by way of the same modal that the user works
 * with. Governance and the presence of a package.json are checked first, so a hopeless request
 * gets its reason without a modal opening. After that the modal reports each ended attempt, and
 * the last report becomes the outcome.
 */
import {
  aiToolPublishingChannel,
  type PublishingOutcome,
} from "#assistant/extension-publishing/contracts.ts";
import { joinPathsInjectionToken } from "#core/basics/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { extensionGovernanceInjectionToken } from "#extensions/governance/contracts.ts";
import { noPublishing } from "#extensions/local/page/contracts.ts";
import { getWindowRequestListenerInjectableBunch } from "#shell/window-messaging/contracts.ts";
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

      // Holds the latest attempt alone: a failure followed by a successful retry is told as
      // published, and a success is never mixed with the earlier reason.
      let end: AttemptEnd | undefined;
      await di.inject(openPublishExtensionModalInjectable)({
        packageJsonPath,
        uiOrigin: "ai-tool",
        // The user may try again after a failure.
        onAttemptEnded: (ended) => {
          end = ended;
        },
      });

      // Still unset once the modal's promise resolves: no attempt ended, so this is neither a
      // success nor a failure.
      if (!end) {
        return { outcome: "dismissed" };
      }

      return end.published
        ? { outcome: "published", name: end.name, version: end.version }
        : { outcome: "failed", reason: end.reason };
    },
);

export const publishingListener = getWindowRequestListenerInjectableBunch({
  id: "publish-for-ai-tool",
  channel: aiToolPublishingChannel,
  windows: ["application"],
  handler: {
    instantiate:
      (di) =>
      () =>
      ({ directory }) =>
        di.inject(publishForAiToolInjectable)()(directory),
  },
});
