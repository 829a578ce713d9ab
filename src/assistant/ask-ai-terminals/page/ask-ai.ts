/*
 * Takes a question about a cluster to the user's AI tool, either in a tab of that cluster or in a
 * terminal outside the application. Requests of extensions are translated and passed to the opener
 * of their cluster, which first makes sure that a tool is set up, then reports telemetry and reads
 * the setting that decides between the two ways. For a tab it stores the facts of the conversation
 * and leaves the preparation to the tab. The outside way prepares everything at once: folder,
 * context files, kubeconfig, command, and finally the detached process.
 */
import { openOrvexLlmTerminalInjectionToken } from "#core/ai-chat/contracts.ts";
import { askAiInjectionToken } from "#core/ask-ai/contracts.ts";
import {
  getRandomIdInjectionToken,
  homeDirectoryInjectionToken,
  joinPathsInjectionToken,
} from "#core/basics/contracts.ts";
import {
  getInjectable,
  getKeyedSingletonLifecycle,
  make,
  provide,
} from "#core/container/injectable.ts";
import {
  showErrorNotificationInjectionToken,
  showInfoNotificationInjectionToken,
} from "#core/notifications/contracts.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import { ensureKubeconfigFileInjectionToken } from "#kube/clusters/connecting/contracts.ts";
import { cliEnvironmentInjectionToken } from "#shell/command-line/contracts.ts";
import { spawnDetachedOnHostInjectionToken } from "#terminal/programs/contracts.ts";
import {
  aiToolIsConfiguredInjectionToken,
  aiToolsOpenExternallyInjectionToken,
  effectiveAiToolDisplayNameInjectionToken,
  effectiveAiToolKindInjectionToken,
  selectedAiToolCommandInjectionToken,
  selectedAiToolOpenInExternalTerminalCommandInjectionToken,
} from "#workspace/ai-tools/contracts.ts";
import { computeUniqueTitle } from "#workspace/main-view/contracts.ts";
import { getConversationFolder } from "../folders.ts";
import { writeAiToolContextFilesInjectable } from "./context-files.ts";
import { askAiTabsInjectable } from "./conversation.tsx";
import { askAiTab } from "./tabs.tsx";

/** Tells the user that his tool can't be started. */
export const tellThatNoToolStartsInjectable = make(
  "tell-that-no-ai-tool-starts",
  (di) => () =>
    di.injectMany(showInfoNotificationInjectionToken)[0]?.(
      "Configure an AI tool command in Preferences to launch an LLM tool.",
      { id: "orvex-llm-no-command" },
    ),
);

type Conversation = {
  readonly clusterId: string;
  readonly prompt?: string | undefined;
  readonly extraSystemPrompt?: string | undefined;
  readonly startedBy?: readonly string[] | undefined;
};

/** Starts a conversation in a terminal outside the application, and keeps nothing of it. */
export const startExternalConversationInjectable = make(
  "start-external-ask-ai-conversation",
  (di) => async (conversation: Conversation) => {
    const { clusterId, prompt } = conversation;
    // A new random id for each start gives the conversation a folder that no earlier one has used.
    const dir = getConversationFolder(
      di.inject(joinPathsInjectionToken),
      di.inject(homeDirectoryInjectionToken),
      { clusterId, sessionId: di.inject(getRandomIdInjectionToken)() },
    );
    const buildCommand = (
      await di.inject(selectedAiToolOpenInExternalTerminalCommandInjectionToken)
    ).get();

    // Failures in here are thrown, so that the one `catch` below reports them all. The files are
    // written before the process is spawned, so the tool finds its instructions when it starts.
    const start = async () => {
      await di.inject(writeAiToolContextFilesInjectable)({ ...conversation, dir });
      // Without it the tool would work on whatever cluster the user's own kubeconfig leads to.
      const kubeconfig = unwrapResult(
        await di.inject(ensureKubeconfigFileInjectionToken, clusterId)(new AbortController()),
      );
      // `KUBECONFIG` stands after the spread so that it wins over a variable of that name in the
      // command line environment.
      const command = await buildCommand?.({
        prompt,
        dir,
        env: { ...di.inject(cliEnvironmentInjectionToken).get(), KUBECONFIG: kubeconfig },
      });

      // A builder can exist and still yield no command. That is a matter of settings, so the user
      // gets the hint about Preferences instead of an error.
      if (!command) {
        di.inject(tellThatNoToolStartsInjectable)();
        return;
      }

      // A failed spawn comes back as a value, not as a rejection, so it has to be turned into an
      // error for the `catch` to see it.
      const started = await di.inject(spawnDetachedOnHostInjectionToken)(command);

      if (!started.ok) {
        throw new Error(started.reason);
      }
    };

    // Leaves before `start`, so that without a builder no folder is filled and no kubeconfig is
    // asked for.
    if (!buildCommand) {
      di.inject(tellThatNoToolStartsInjectable)();
      return;
    }

    try {
      // Without `await` a rejection would get past this `catch` and the user would hear nothing.
      await start();
    } catch (error) {
      const toolName = (await di.inject(effectiveAiToolDisplayNameInjectionToken)).get();
      di.injectMany(showErrorNotificationInjectionToken)[0]?.(
        `${toolName ?? "AI tool"} command failed: ${formatUnknownError(error)}`,
        { id: "orvex-llm-command-failed" },
      );
    }
  },
);

export const openOrvexLlmTerminalInjectable = getInjectable({
  id: "open-orvex-llm-terminal",
  injectionToken: openOrvexLlmTerminalInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate:
    (di, clusterId: string) =>
    async ({ source, prompt, extraSystemPrompt, startedBy }) => {
      const command = (await di.inject(selectedAiToolCommandInjectionToken)).get();
      const isConfigured = (await di.inject(aiToolIsConfiguredInjectionToken)).get();

      // Stands before the telemetry, so an attempt that can't lead to a conversation isn't counted
      // as a created one.
      if (!command || !isConfigured) {
        di.inject(tellThatNoToolStartsInjectable)();
        return;
      }

      const aiToolKind = (await di.inject(effectiveAiToolKindInjectionToken)).get();
      const conversation = { clusterId, prompt, extraSystemPrompt, startedBy };
      di.inject(tellTelemetryInjectionToken)({
        name: "orvex",
        action: "create-ai-chat-tab",
        userInteraction: true,
        params: { source, clusterId, aiToolKind },
      });

      // Read anew on each call, so a changed setting holds from the next conversation on.
      if ((await di.inject(aiToolsOpenExternallyInjectionToken)).get()) {
        await di.inject(startExternalConversationInjectable)(conversation);
        return;
      }

      const toolName = (await di.inject(effectiveAiToolDisplayNameInjectionToken)).get() ?? "AI";
      const tabs = await di.inject(askAiTabsInjectable).promise();
      // Titles are compared within one cluster, so tabs of two clusters may bear the same one.
      const titles = Array.from(tabs.values())
        .filter((tab) => tab.clusterId === clusterId)
        .map(({ title }) => title);

      // The random id names the tab and later its terminal session and folder. The kind of the
      // tool is stored along, so the tab keeps it when the user selects another tool.
      await di.inject(askAiTab.openTab)({
        tabHostId: clusterId,
        tabId: di.inject(getRandomIdInjectionToken)(),
        input: { ...conversation, aiToolKind, title: computeUniqueTitle(toolName, titles) },
      });
    },
});

export const askAiInjectable = provide(
  askAiInjectionToken,
  (di) =>
    ({ clusterId, prompt, context, scopeIds }) =>
      di.inject(
        openOrvexLlmTerminalInjectionToken,
        clusterId,
      )({
        source: "extension",
        prompt,
        extraSystemPrompt: context,
        startedBy: scopeIds,
      }),
);
