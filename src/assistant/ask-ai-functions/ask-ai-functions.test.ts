/*
 * Tests how calls of functions by AI tools go from the main process to the window and back. One
 * part runs the main side with a fake channel, where the test plays the window by sending reports;
 * another runs the window side and collects its reports. The last part checks the names of skills
 * and the files written for them. Helpers build a fresh container at each use, so requests and
 * reports don't mix, while `isOn` is shared and has to be put back.
 */
import { mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { computed, observable, runInAction } from "mobx";
import { afterEach, describe, expect, it, onTestFinished, vi } from "vitest";
import { aiEngineFeature } from "#assistant/engine/feature.ts";
import { userInputInjectionToken } from "#core/ai-tool-driving/contracts.ts";
import { askAiConversationsInjectionToken } from "#core/ask-ai/contracts.ts";
import {
  type AskAiFunction,
  type AskAiFunctionInvocationReport,
  type AskAiFunctionInvocationRequest,
  askAiFunctionDeclarationInjectionToken,
  askAiFunctionOwnerInjectionToken,
} from "#core/ask-ai-functions/contracts.ts";
import { createContainer } from "#core/container/container.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { getInjectable, provide } from "#core/container/injectable.ts";
import { registerMobX } from "#core/container/reactive/register-mobx.ts";
import {
  requestFromChannelInjectionToken,
  sendMessageToChannelInjectionToken,
} from "#core/messaging/contracts.ts";
import { type PlatformFacts, platformFactsInjectionToken } from "#core/platform/contracts.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import { substitute } from "#testing/overrides.ts";
import { answerCallInjectable } from "./main/calls.ts";
import { askAiFunctionsMainFeature } from "./main/feature.ts";
import { invocationReportListenerInjectable, lostInvocationReason } from "./main/invoke.ts";
import { writeFunctionSkillsListenerInjectable } from "./main/write-skills.ts";
import * as functions from "./page/functions.ts";
import {
  findWrongInputInjectable,
  invokeForAssistant,
  runningInvocationsInjectable,
} from "./page/invoke-for-assistant.ts";
import { nameSkills } from "./skills.ts";

afterEach(() => {
  // Some tests use fake timers; without this, later ones would inherit a clock that stands still.
  vi.useRealTimers();
});

/**
 * Builds the main side with its real feature, but with a temporary home folder that is deleted
 * after the test, since skill files are really written.
 */
const startMain = () => {
  const homeFolder = mkdtempSync(join(tmpdir(), "ask-ai-"));
  onTestFinished(() => rmSync(homeFolder, { recursive: true }));
  const di = createContainer("main");
  di.permitSideEffects();
  registerFeature(di, askAiFunctionsMainFeature);
  substitute(di, platformFactsInjectionToken, {
    platform: "linux",
    architecture: "x64",
    workingFolder: homeFolder,
    homeFolder,
  } as PlatformFacts);
  const requests: AskAiFunctionInvocationRequest[] = [];
  // Records instead of sending. The channel is ignored, so a call and the later message that
  // nobody waits for it both end up in `requests`, in the order of sending.
  substitute(di, sendMessageToChannelInjectionToken, ((_channel: unknown, request: never) =>
    requests.push(request)) as never);

  return {
    di,
    homeFolder,
    requests,
    call: (payload: unknown) => di.inject(answerCallInjectable)(payload),
    // Answers in the window's place, for the first request. The id is read when `report` is
    // called, so the request must have been sent by then.
    report: (report: object) =>
      di
        .inject(invocationReportListenerInjectable)
        .handler({ requestId: requests[0]?.requestId, ...report } as never),
  };
};

describe("a call of an AI tool", () => {
  it.each([
    [
      { outcome: "returned", value: 7 },
      { code: 200, body: { value: 7 } },
    ],
    [
      { outcome: "failed", reason: "It is busy" },
      { code: 500, body: { message: "It is busy" } },
    ],
    [
      { outcome: "unknown-function" },
      { code: 404, body: { message: 'No function "count" is offered to Ask AI.' } },
    ],
    [
      { outcome: "not-offered" },
      {
        code: 403,
        body: { message: 'The function "count" is not offered to this conversation right now.' },
      },
    ],
  ])("is answered by what the window reports: %j", async (outcome, answer) => {
    const { call, report, requests } = startMain();
    // Not awaited yet, because the answer depends on the reports that follow. The blanks check
    // trimming: `" count "` becomes `"count"`, and a blank conversation becomes undefined.
    const answering = call({ id: " count ", input: { from: 1 }, conversation: " " });
    await report({ status: "started" });
    await report({ status: "finished", outcome });

    expect(await answering).toEqual(answer);
    expect(requests).toMatchObject([
      { functionId: "count", input: { from: 1 }, conversation: undefined },
    ]);
  });

  it("waits for the window only as long as that is there", async () => {
    vi.useFakeTimers();
    const { call, report } = startMain();
    const unheard = call({ id: "count" });
    // Ten seconds without a `started` are enough to give up, which is answered with 503.
    await vi.advanceTimersByTimeAsync(10_000);
    expect(await unheard).toMatchObject({ code: 503 });

    // Needs a container of its own, as `report` goes to the first request.
    const other = startMain();
    const lost = other.call({ id: "count" });
    await other.report({ status: "started" });

    // Ten minutes pass with a sign of life each minute, so a long run alone doesn't end the wait.
    for (let minute = 0; minute < 10; minute += 1) {
      await vi.advanceTimersByTimeAsync(60_000);
      await other.report({ status: "running" });
    }

    // Two minutes of silence do. As the function had started, the answer is 500 with a reason and
    // not 503.
    await vi.advanceTimersByTimeAsync(120_000);
    expect(await lost).toEqual({ code: 500, body: { message: lostInvocationReason } });
    // Nobody waits for it any more.
    await report({ status: "finished", outcome: { outcome: "unknown-function" } });
  });

  it("names its function", async () => {
    const { call, requests } = startMain();

    expect(await call({ id: "  " })).toEqual({
      code: 400,
      body: { message: "Name the function as `id`." },
    });
    // A blank name is refused before anything goes to the window.
    expect(requests).toEqual([]);
  });
});

it("tells the window when nobody waits for an answer any more", async () => {
  const { di, requests } = startMain();
  const leaving = new AbortController();
  const calling = di.inject(answerCallInjectable)({ id: "acme:count" }, leaving.signal);
  // The request has gone out by now, so the window has to be told: the second message has just the
  // `requestId` of the first.
  leaving.abort();

  expect(await calling).toMatchObject({ code: 503 });
  expect(requests).toEqual([
    expect.objectContaining({ functionId: "acme:count" }),
    { requestId: requests[0]?.requestId },
  ]);
});

describe("a function in the window", () => {
  // Shared by the tests of this block and read through `isOfferedTo`; a test that sets it to false
  // must set it back.
  const isOn = observable.box(true);

  // Runs one function for one caller on the window side and gives the reports in order.
  // `declaration` overrides parts of the default function, `caller` parts of the request; by
  // default `acme:count` is called without a conversation.
  const invoke = async (
    declaration: Partial<AskAiFunction>,
    caller: Partial<AskAiFunctionInvocationRequest>,
  ) => {
    const di = createContainer("window");
    registerMobX(di);
    registerFeature(di, aiEngineFeature);
    const reports: AskAiFunctionInvocationReport[] = [];
    di.register(
      functions.offeredFunctionsInjectable,
      functions.ownerOfScopesInjectable,
      functions.ownerOfConversation,
      functions.isOfferedToInjectable,
      invokeForAssistant,
      runningInvocationsInjectable,
      provide(userInputInjectionToken, () => ({ notice: () => {}, untilPause: async () => {} })),
      findWrongInputInjectable,
      provide(tellTelemetryInjectionToken, () => () => {}),
      provide(
        askAiFunctionOwnerInjectionToken,
        () => (scopeIds) => (scopeIds[0] === "acme" ? { name: "@acme/backups" } : undefined),
      ),
      getInjectable({
        id: "conversations",
        injectionToken: askAiConversationsInjectionToken,
        // One conversation belongs to scope `acme`; the other has no scopes, which makes it the
        // user's own.
        instantiate: () =>
          computed(() => [
            { id: "of-acme", directory: "/a", scopeIds: ["acme"] },
            { id: "of-user", directory: "/b" },
          ]),
      }),
      getInjectable({
        id: "function",
        injectionToken: askAiFunctionDeclarationInjectionToken,
        instantiate: (): AskAiFunction => ({
          kind: "count",
          scopeIds: ["acme"],
          offeredIn: "every-conversation",
          description: "",
          inputDescription: "",
          outputDescription: "",
          isOfferedTo: () => isOn,
          invoke: async () => "counted",
          ...declaration,
        }),
      }),
    );
    substitute(di, requestFromChannelInjectionToken, (async (_channel: unknown, report: never) =>
      reports.push(report)) as never);
    await di.inject(invokeForAssistant)({
      requestId: "1",
      functionId: "acme:count",
      input: {},
      ...caller,
    });

    return reports;
  };

  // With this, a caller without a conversation is refused just as a conversation of the user is.
  const ownOnly = { offeredIn: "own-conversations" } as const;

  it.each([
    ["anybody", {}, {}, "returned"],
    ["nobody knows it", {}, { functionId: "other:count" }, "unknown-function"],
    ["a conversation of its extension", ownOnly, { conversation: "of-acme" }, "returned"],
    ["a conversation of the user", ownOnly, { conversation: "of-user" }, "not-offered"],
    ["a client without a conversation", ownOnly, {}, "not-offered"],
    ["a function that fails", { invoke: () => Promise.reject(new Error("no")) }, {}, "failed"],
  ])("runs for whom it is offered to: %s", async (_who, declaration, caller, outcome) => {
    const reports = await invoke(declaration, caller);

    // Refused and failed calls report `started` too, so main can tell them from a window that
    // doesn't answer.
    expect(reports).toMatchObject([
      { status: "started" },
      { status: "finished", outcome: { outcome } },
    ]);
  });

  // A null input is treated as one without properties, and a null `ids` as missing. `"a"` is
  // refused as no object, though the schema names no type for the whole input.
  it.each([
    [{ ids: "a" }, '"ids" must be array.'],
    [null, "It must have required property 'ids'."],
    [{ ids: null }, "It must have required property 'ids'."],
    ["a", "It must be object."],
  ])("says in words what is wrong with the input %j", async (input, wrong) => {
    const reports = await invoke(
      {
        inputDescription: "`ids` (array): the places.",
        inputSchema: { required: ["ids"], properties: { ids: { type: "array" } } },
      },
      { input },
    );

    // The reason repeats the description of the input, so the caller can correct the call from the
    // answer alone.
    expect(reports.at(-1)).toMatchObject({
      outcome: {
        outcome: "failed",
        reason: `The input is wrong. ${wrong} The input: \`ids\` (array): the places.`,
      },
    });
  });

  it("is refused while it is withdrawn", async () => {
    // Withdrawn before the call, so the check has to see the current value of the box.
    runInAction(() => isOn.set(false));
    onTestFinished(() => runInAction(() => isOn.set(true)));

    expect((await invoke({}, {})).at(-1)).toMatchObject({ outcome: { outcome: "not-offered" } });
  });

  it("tells every 5 seconds that it still runs", async () => {
    vi.useFakeTimers();
    const reporting = invoke(
      { invoke: () => new Promise((resolve) => setTimeout(resolve, 12_000)) },
      {},
    );
    // Reports come at 5 and 10 seconds. The next would be due at 15, but the function is done at
    // 12, so there are two `running`.
    await vi.advanceTimersByTimeAsync(12_000);

    expect((await reporting).map(({ status }) => status)).toEqual([
      "started",
      "running",
      "running",
      "finished",
    ]);
  });
});

describe("skills", () => {
  it("have names that differ, that tools accept, and that lead nowhere else", () => {
    // The third and fourth clash once `../../` is gone, and the later one gets `-2`. The last two
    // kinds have 100 and 102 characters and differ just at the end, so plain cutting to 64 would
    // make them equal.
    const names = nameSkills([
      { kind: "list-tabs" },
      { kind: "backup-schedule-status", ownerName: "@acme/backups" },
      { kind: "../../x", ownerName: "acme" },
      { kind: "x", ownerName: "acme" },
      { kind: "long-".repeat(20) },
      { kind: `${"long-".repeat(20)}er` },
    ]);

    expect(names.slice(0, 4)).toEqual([
      "ostrel-function-list-tabs",
      "ostrel-function-acme-backups-backup-schedule-status",
      "ostrel-function-acme-x",
      "ostrel-function-acme-x-2",
    ]);
    expect(new Set(names).size).toBe(6);
    expect(names.filter((name) => name.length > 64)).toEqual([]);
  });

  it("take the place of those that were there before, and leave the user's own", async () => {
    const { di, homeFolder } = startMain();
    const directory = join(homeFolder, "conversation");
    // Stands for a skill of the user, which the handler must leave alone. `.agents/skills` isn't
    // made here, so the handler has to create it.
    mkdirSync(join(directory, ".claude/skills/my-skill"), { recursive: true });
    const write = (...names: readonly string[]) =>
      di.inject(writeFunctionSkillsListenerInjectable).handler({
        directory,
        skillsFolders: [".claude/skills", ".agents/skills"],
        skills: names.map((skillName) => ({ skillName, content: skillName })),
      });

    await write("ostrel-function-one", "ostrel-function-two");
    // Leaves out `ostrel-function-one`, whose folder must therefore be gone afterwards.
    await write("ostrel-function-two");

    expect(readdirSync(join(directory, ".claude/skills")).toSorted()).toEqual([
      "my-skill",
      "ostrel-function-two",
    ]);
    expect(
      readFileSync(join(directory, ".agents/skills/ostrel-function-two/SKILL.md"), "utf8"),
    ).toBe("ostrel-function-two");
  });
});
