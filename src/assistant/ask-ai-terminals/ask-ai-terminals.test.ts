import { join } from "node:path";
import { computed } from "mobx";
import { beforeEach, expect, it } from "vitest";
import {
  getRandomIdInjectionToken,
  homeDirectoryInjectionToken,
  joinPathsInjectionToken,
} from "#core/basics/contracts.ts";
import { createContainer } from "#core/container/container.ts";
import type { Container } from "#core/container/di.ts";
import { provide } from "#core/container/injectable.ts";
import {
  showErrorNotificationInjectionToken,
  showInfoNotificationInjectionToken,
} from "#core/notifications/contracts.ts";
import { result } from "#core/utilities/results/result.ts";
import { ensureKubeconfigFileInjectionToken } from "#kube/clusters/connecting/contracts.ts";
import { cliEnvironmentInjectionToken } from "#shell/command-line/contracts.ts";
import {
  type DetachedStart,
  spawnDetachedOnHostInjectionToken,
} from "#terminal/programs/contracts.ts";
import { substitute } from "#testing/overrides.ts";
import {
  type AiToolCommand,
  effectiveAiToolDisplayNameInjectionToken,
  selectedAiToolOpenInExternalTerminalCommandInjectionToken,
} from "#workspace/ai-tools/contracts.ts";
import { getConversationFolder } from "./folders.ts";
import { getInstructions } from "./instructions.ts";
import {
  startExternalConversationInjectable,
  tellThatNoToolStartsInjectable,
} from "./page/ask-ai.ts";
import { writeAiToolContextFilesInjectable } from "./page/context-files.ts";

// The second case has ids that `join` would resolve as steps upwards: unencoded, `..` and
// `../../x` would end at `/x` instead of below `ai-tool-tabs`. The expected path uses forward
// slashes, as a POSIX `join` gives them.
it.each([
  [{ clusterId: "62660ff6", sessionId: "a-1" }, "/home/.k8sostrel/ai-tool-tabs/62660ff6/a-1"],
  [{ clusterId: "..", sessionId: "../../x" }, "/home/.k8sostrel/ai-tool-tabs/%2E%2E/%2E.%2F..%2Fx"],
])("keeps each conversation in a folder of its own: %j", (ids, folder) => {
  expect(getConversationFolder(join, "/home", ids)).toBe(folder);
});

it("tells a tool what it is about, and what who has started it adds", () => {
  const base = getInstructions({ clusterId: "c", contextName: "production" });

  expect(base).toMatch(
    /^You are assisting with Kubernetes cluster "production" \(Ostrel clusterId "c"\)\./,
  );
  expect(getInstructions({ clusterId: "c" })).toMatch(
    /^You are assisting with the current Kubernetes cluster \(/,
  );
  // What the starter adds comes after a blank line and leaves the text before it unchanged.
  expect(
    getInstructions({ clusterId: "c", contextName: "production", extraSystemPrompt: "Be brief." }),
  ).toBe(`${base}\n\nBe brief.`);
});

let di: Container;
let shown: unknown[];
let started: string[];
let start: DetachedStart;

beforeEach(() => {
  shown = [];
  started = [];
  start = { ok: true };
  di = createContainer("window");
  // Errors and infos share this recorder, so `shown` holds both kinds in the order they came,
  // without the options passed beside the message.
  const show = () => (message: unknown) => {
    shown.push(message);

    return () => {};
  };
  di.register(
    provide(joinPathsInjectionToken, () => join),
    provide(homeDirectoryInjectionToken, () => "/home"),
    provide(getRandomIdInjectionToken, () => () => "some-id"),
    provide(showErrorNotificationInjectionToken, show),
    provide(showInfoNotificationInjectionToken, show),
    provide(cliEnvironmentInjectionToken, () => computed(() => ({ OSTREL_CLI_API_SOCKET: "s" }))),
    provide(effectiveAiToolDisplayNameInjectionToken, async () => computed(() => "Claude Code")),
    provide(spawnDetachedOnHostInjectionToken, () => async (command) => {
      // Recorded before the outcome is known, so a start that fails is listed too.
      started.push(command);

      // Read when the command is spawned, so a test can still replace `start` after `beforeEach`
      // has run.
      return start;
    }),
    startExternalConversationInjectable,
    tellThatNoToolStartsInjectable,
    writeAiToolContextFilesInjectable,
  );
  // The real writer needs file system tokens that this container doesn't register.
  substitute(di, writeAiToolContextFilesInjectable, async () => {});
});

const open = async (command: AiToolCommand, kubeconfig: ReturnType<typeof result.ok<string>>) => {
  substitute(di, ensureKubeconfigFileInjectionToken, async () => kubeconfig);
  // The instance is itself a promise of an observable, because the starter awaits what it injects
  // and then calls `get()`.
  substitute(
    di,
    selectedAiToolOpenInExternalTerminalCommandInjectionToken,
    Promise.resolve(computed(() => command)),
  );
  await di.inject(startExternalConversationInjectable)({ clusterId: "c", prompt: "Why?" });

  return { started, shown };
};

/**
 * Spells kubeconfig, folder and prompt into one string, so a single comparison shows that all
 * three reached the builder.
 */
const command: AiToolCommand = ({ prompt, dir, env }) =>
  `KUBECONFIG=${env?.KUBECONFIG} terminal ${dir} ${prompt}`;

it("opens a conversation outside the application, for its cluster", async () => {
  // The cluster id `c` and the fixed random id `some-id` become the last two folders of the path.
  expect(await open(command, result.ok("/config"))).toEqual({
    started: ["KUBECONFIG=/config terminal /home/.k8sostrel/ai-tool-tabs/c/some-id Why?"],
    shown: [],
  });
});

it("starts no tool that would work on another cluster", async () => {
  // The cast gets a failed result past a parameter typed for successful ones. Unwrapping it throws
  // before a command is built, hence the empty `started`.
  const missing = result.error(new Error("the cluster is gone")) as never;

  expect(await open(command, missing)).toEqual({
    started: [],
    shown: ["Claude Code command failed: the cluster is gone"],
  });
});

it.each([
  ["exit code 127", command, "Claude Code command failed: exit code 127"],
  ["", () => "", "Configure an AI tool command in Preferences to launch an LLM tool."],
])("says why nothing opens: %j", async (reason, built, message) => {
  // Must be set before `open`, which spawns and reads it. A reason of `exit code 127` is thrown as
  // an error and comes back behind the name of the tool.
  start = { ok: false, reason };

  expect((await open(built, result.ok("/config"))).shown).toEqual([message]);
});
