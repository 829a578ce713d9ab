/*
 * Plays the use of templates through in a container: approvals, records, runs and answers are the
 * real ones, while the AI tool is a shell command line and the approval dialog a queue of
 * questions. A test sets `declared` and `tool`, calls `ask` without awaiting it, settles the
 * dialog with `answerQuestion` and only then awaits the answer. Awaiting first would hang, as
 * nothing else settles an open question. `beforeEach` replaces the container, the home folder and
 * the shared variables, so no decision or count reaches the next test.
 */
import { execFile } from "node:child_process";
import { existsSync, mkdtempSync, rmSync } from "node:fs";
import { mkdir, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { computed } from "mobx";
import { beforeEach, expect, it, onTestFinished } from "vitest";
import { aiEngineFeature } from "#assistant/engine/feature.ts";
import { askAiFunctionOwnerInjectionToken } from "#core/ask-ai-functions/contracts.ts";
import {
  type AskAiTemplate,
  answerWithAskAiTemplateInjectionToken,
  askAiTemplateDeclarationInjectionToken,
  buildAskAiTemplateCommandInjectionToken,
} from "#core/ask-ai-templates/contracts.ts";
import { homeDirectoryInjectionToken, joinPathsInjectionToken } from "#core/basics/contracts.ts";
import { createContainer } from "#core/container/container.ts";
import type { Container } from "#core/container/di.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { getInjectable, provide } from "#core/container/injectable.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import { result } from "#core/utilities/results/result.ts";
import { extensionInstallationIsBlockedInjectionToken } from "#extensions/runtime/contracts.ts";
import { cliEnvironmentInjectionToken } from "#shell/command-line/contracts.ts";
import { ensureDirectoryInjectable, removePathInjectable } from "#storage/file-system/contracts.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import { runProgramInjectionToken } from "#terminal/programs/contracts.ts";
import { substitute } from "#testing/overrides.ts";
import {
  type AiToolCommandOptions,
  effectiveAiToolDisplayNameInjectionToken,
  effectiveAiToolKindInjectionToken,
  selectedAiToolCommandInjectionToken,
  selectedAiToolHeadlessCommandInjectionToken,
} from "#workspace/ai-tools/contracts.ts";
import {
  answerWithAskAiTemplateInjectable,
  folderOfAnswersInjectable,
  readAnswerInjectable,
} from "./page/answer.ts";
import {
  type ApprovalAnswer,
  type ApprovalRequest,
  openApprovalModalInjectable,
} from "./page/approval-dialog.tsx";
import { approvalsInjectable } from "./page/approvals.ts";
import { permissionActionsInjectable } from "./page/permission-actions.ts";
import { recordStoreInjectable, templateRecordsInjectable } from "./page/record-store.ts";
import { answerRunsInjectable } from "./page/runs.ts";
import { buildAskAiTemplateCommandInjectable } from "./page/terminal-command.ts";
import { useTemplateInjectable } from "./page/use-template.ts";

const template: AskAiTemplate = {
  id: "why",
  use: "answer",
  title: "Why it fails",
  template: "Why does {pod} fail?",
};
const scopeIds = ["acme-feature"];

let di: Container;
let home: string;
/**
 * The dialogs that are open, the oldest first.
 */
let questions: { request: ApprovalRequest; answer: (answer: ApprovalAnswer) => void }[];
/** The command line that answers, which reads the prompt. */
let tool: string;
/**
 * Only the first one counts: it is both what the extension declares and what `ask` passes on.
 */
let declared: AskAiTemplate[];

const provideAll = () => [
  provide(
    askAiFunctionOwnerInjectionToken,
    () => (scopes) => (scopes.includes("acme-feature") ? { name: "@acme/helper" } : undefined),
  ),
  provide(tellTelemetryInjectionToken, () => () => {}),
  provide(extensionInstallationIsBlockedInjectionToken, () => false),
  provide(cliEnvironmentInjectionToken, () => computed(() => ({ OSTREL_CLI_API_SOCKET: "" }))),
  provide(
    getPersistedInjectionToken,
    () =>
      ((_key: string, state: unknown) => ({
        reactive: { current: () => state },
        // Hands back the very object that it got, so state lives in memory as long as its holder
        // and never comes from an earlier test.
        promise: async () => state,
      })) as never,
  ),
  provide(effectiveAiToolKindInjectionToken, async () => computed(() => "asker")),
  provide(effectiveAiToolDisplayNameInjectionToken, async () => computed(() => "Asker")),
  provide(selectedAiToolHeadlessCommandInjectionToken, async () => computed(() => () => tool)),
  provide(selectedAiToolCommandInjectionToken, async () =>
    computed(
      () =>
        ({ prompt }: AiToolCommandOptions) =>
          `asker ${prompt}`,
    ),
  ),
  provide(runProgramInjectionToken, () => async (command, _args, { cwd, input, signal } = {}) => {
    // A command that fails resolves too, with code 1 whatever its own code was. An aborted one
    // also ends as 1, so only `cancelled` tells the two apart.
    const { promise, resolve } = Promise.withResolvers<{ code: number; output: string }>();
    const program = execFile("sh", ["-c", command], { cwd, signal }, (error, stdout) =>
      resolve({ code: error ? 1 : 0, output: stdout }),
    );
    // Not every tool reads it.
    program.stdin?.on("error", () => {}).end(input);
    const { code, output } = await promise;

    return {
      exitCode: code,
      output,
      standardOutput: output,
      cancelled: signal?.aborted ?? false,
    };
  }),
];

beforeEach(() => {
  questions = [];
  tool = "echo It has no image.";
  declared = [template];
  di = createContainer("window");
  registerFeature(di, aiEngineFeature);
  di.register(
    ...provideAll(),
    getInjectable({
      id: "declared",
      injectionToken: askAiTemplateDeclarationInjectionToken,
      lifecycle: { id: "transient" },
      // Reads `declared` when it is instantiated and not when it is registered, so a test can swap
      // the template afterwards.
      instantiate: () => ({ template: declared[0] as AskAiTemplate, scopeIds }),
    }),
    answerWithAskAiTemplateInjectable,
    answerRunsInjectable,
    approvalsInjectable,
    buildAskAiTemplateCommandInjectable,
    ensureDirectoryInjectable,
    folderOfAnswersInjectable,
    openApprovalModalInjectable,
    permissionActionsInjectable,
    readAnswerInjectable,
    recordStoreInjectable,
    removePathInjectable,
    templateRecordsInjectable,
    useTemplateInjectable,
  );
  home = mkdtempSync(join(tmpdir(), "ostrel-home-"));
  // Reads `home` when the test ends. The tests run one after another, so it still names the folder
  // of this one.
  onTestFinished(() => rmSync(home, { recursive: true }));
  substitute(di, homeDirectoryInjectionToken, home);
  substitute(di, joinPathsInjectionToken, join);
  substitute(di, ensureDirectoryInjectable, async (path: string) => {
    // With `recursive`, a folder that is there already is no error.
    await mkdir(path, { recursive: true });

    return result.ok();
  });
  substitute(di, removePathInjectable, async (path: string) => {
    // With `force`, a path that is already gone is no error.
    await rm(path, { recursive: true, force: true });

    return result.ok();
  });
  // Holds the code under test at its dialog until a test calls `answer`, which resolves this
  // promise.
  substitute(di, openApprovalModalInjectable, (request: ApprovalRequest) => {
    const { promise, resolve } = Promise.withResolvers<ApprovalAnswer>();
    questions.push({ request, answer: resolve });

    return promise;
  });
});

const ask = (options: { pod?: string; signal?: AbortSignal } = {}) =>
  di.inject(answerWithAskAiTemplateInjectionToken)({
    template: declared[0] as AskAiTemplate,
    scopeIds,
    values: { pod: options.pod ?? "web-1" },
    ...(options.signal && { signal: options.signal }),
  });

/**
 * Takes the question off the queue, so that the next call waits for a new one and doesn't answer
 * the same one twice.
 */
const answerQuestion = async (answer: ApprovalAnswer) => {
  // The dialog opens some asynchronous steps after `ask`, so the queue may still be empty here.
  await expect.poll(() => questions.length).toBeGreaterThan(0);
  questions.shift()?.answer(answer);
};

/**
 * `getRecordKey` leaves the title out, so what stands there doesn't decide which record is meant.
 */
const ref = { extensionName: "@acme/helper", templateId: "why", title: "", use: "answer" } as const;

it("asks the user once about a template, whatever its values, and anew when it has changed", async () => {
  const first = ask();
  await answerQuestion("approve");
  expect(await first).toEqual({ text: "It has no image." });
  // Nobody answers a question here: if other values opened one, this would never settle.
  expect(await ask({ pod: "db-1" })).toEqual({ text: "It has no image." });

  // The id stays "why" and only the text differs, so the approval given above is for another text.
  declared = [{ ...template, template: "Delete {pod}" }];
  const changed = ask();
  await answerQuestion("deny");
  await expect(changed).rejects.toMatchObject({
    reason: "not-allowed",
    message: 'The user denied the template "why" of @acme/helper.',
  });
});

it("lets a template answer as often a day as the user says", async () => {
  // A cap can be set before any decision, and it is no approval: the first use below still asks.
  di.inject(permissionActionsInjectable).setDailyCap(ref, 1);
  const first = ask();
  await answerQuestion("approve");
  await first;

  // One use in the last 24 hours meets the cap of 1, so the second is refused although the
  // approval stands.
  await expect(ask()).rejects.toMatchObject({
    reason: "daily-cap-reached",
    message: 'The template "why" was used once in the last 24 hours.',
  });
});

it("runs one of two answers that have waited for the same decision", async () => {
  const outcomes = Promise.allSettled([ask(), ask()]);
  // One answer serves both, as they wait for the same decision about the same template.
  await answerQuestion("approve");

  // Gives false for the answer that came and the reason for the one that was refused.
  expect((await outcomes).map((each) => each.status === "rejected" && each.reason.reason)).toEqual([
    false,
    "busy",
  ]);
  // The refused one doesn't count as a use.
  expect(di.inject(recordStoreInjectable).find(ref).totalUses).toBe(1);
});

it("takes an approval for once for the use that it was asked about", async () => {
  declared = [{ ...template, use: "terminal" }];
  const build = (pod: string) =>
    di.inject(buildAskAiTemplateCommandInjectionToken)({
      template: declared[0] as AskAiTemplate,
      scopeIds,
      values: { pod },
      dir: "/",
    });
  // Same template, other values: an approval for good would let both through, one for once must
  // not.
  const outcomes = Promise.allSettled([build("web-1"), build("web-2")]);

  await answerQuestion("approve-once");
  // The first question has left the queue, so this waits until the second build asks with its own
  // prompt.
  await expect.poll(() => questions[0]?.request.prompt).toBe("Why does web-2 fail?");
  await answerQuestion("cancel");

  expect((await outcomes).map(({ status }) => status)).toEqual(["fulfilled", "rejected"]);
});

it("asks a tool once more whose answer doesn't match the schema", async () => {
  declared = [{ ...template, schema: { type: "object", required: ["cause"] } }];
  // The first prompt lacks that sentence, so the tool answers `{}`, which misses "cause". The
  // follow-up prompt contains it, and the tool then gives the valid answer. The search also pins
  // how the reason is worded.
  tool = `if grep -q "That is invalid: it does not match the schema: the value must have"; then echo '{"cause": "image"}'; else echo '{}'; fi`;
  const answer = ask();
  await answerQuestion("approve");

  expect(await answer).toMatchObject({ value: { cause: "image" } });

  // Answers the same to the follow-up, so the second failure is final. The template is unchanged
  // and needs no new approval.
  tool = "echo I do not know";
  await expect(ask()).rejects.toMatchObject({
    reason: "invalid-answer",
    message: "The AI tool answered with something invalid: it is not JSON.",
  });
});

it("ends what takes too long, or what the user no longer allows, and leaves no folder", async () => {
  const actions = di.inject(permissionActionsInjectable);
  const runs = di.inject(answerRunsInjectable);
  actions.setDurationCap(ref, 100);
  // `exec` puts sleep in the place of the shell, so that the abort kills sleep itself and leaves
  // no child behind.
  tool = "exec sleep 100";
  const tooLong = ask();
  await answerQuestion("approve");
  await expect(tooLong).rejects.toMatchObject({ reason: "timed-out" });

  // Without a limit, only the revocation can end the next run.
  actions.setDurationCap(ref, null);
  const revoked = ask();
  // Revoking has to hit a run that is under way, so this waits until it is listed.
  await expect.poll(() => runs.findRunning("@acme/helper").length).toBe(1);
  actions.revoke(ref);
  await expect(revoked).rejects.toMatchObject({ reason: "cancelled" });
  // A revoked template is refused at once, without a new question.
  await expect(ask()).rejects.toMatchObject({ reason: "not-allowed" });

  // The newest run stands first, and the refused one is listed as well.
  expect(runs.all.map(({ ended }) => ended.get())).toEqual(["denied", "cancelled", "timed-out"]);
  expect(runs.all.filter(({ directory }) => existsSync(directory))).toEqual([]);
});

it("answers below the user's own folder, without what a killed run has left there", async () => {
  // Has the prefix of the folders that answers run in, as if its run had never cleaned up.
  const left = join(home, ".k8sostrel", "ai-answers", "ostrel-ai-answer-left");
  await mkdir(left, { recursive: true });
  tool = "pwd";
  const answer = ask();
  await answerQuestion("approve");

  // `pwd` prints the folder that the tool was started in.
  expect((await answer).text).toMatch(`${join(home, ".k8sostrel")}/ai-answers/ostrel-ai-answer-`);
  expect(existsSync(left)).toBe(false);
});

it("lets nobody use the template of another extension", async () => {
  // The owner function knows no extension for the scope "other".
  await expect(
    di.inject(answerWithAskAiTemplateInjectionToken)({ template, scopeIds: ["other"], values: {} }),
  ).rejects.toMatchObject({ reason: "not-allowed" });
  // The refusal comes before the user is bothered with a dialog.
  expect(questions).toEqual([]);
});
