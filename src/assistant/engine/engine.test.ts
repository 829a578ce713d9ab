/*
 * Runs the engine against a local model server that answers by a script, through the real AI SDK
 * providers and both sides of the fetch feature. `startEngine` connects the processes and returns
 * `ask` together with the requests the server got. `ask` turns the callbacks into a flat list of
 * events, so that a test can compare their order. The tests cover skills, failures, limits,
 * stopping, and what is left out of a long conversation.
 */
import { createAnthropic } from "@ai-sdk/anthropic";
import { createOpenAI } from "@ai-sdk/openai";
import { createOpenAICompatible } from "@ai-sdk/openai-compatible";
import { computed } from "mobx";
import { afterEach, expect, it, vi } from "vitest";
import {
  type AgentCallbacks,
  type AiSkill,
  aiModelConfigurationInjectionToken,
  aiModelInjectionToken,
  aiProfileProviderInjectionToken,
  callAgentForInjectionToken,
  getAiProviderKind,
  getAiSkillKind,
  promptCachingStrategyInjectionToken,
} from "#core/ai-engine/contracts.ts";
import { getUserFriendlyErrorMessage } from "#core/ai-engine/errors/contracts.ts";
import {
  assistantMessageKind,
  type ChatMessage,
  type MessageKind,
  userMessageKind,
} from "#core/ai-engine/messages/contracts.ts";
import { getFeature } from "#core/container/features/feature.ts";
import { getInjectable, provide } from "#core/container/injectable.ts";
import { fetchMainFeature } from "#core/fetch/main/feature.ts";
import { fetchWindowFeature } from "#core/fetch/page/feature.ts";
import { type ScriptedAnswer, startModelServer } from "#test/platform/model-server.ts";
import { connectProcesses } from "#testing/main/connected-processes.ts";
import { countTokensInjectionToken } from "./contracts.ts";
import { aiEngineFeature } from "./feature.ts";

/**
 * The keys double as the provider kinds, and `Maker` is derived from them, so a new entry can be
 * used as a kind right away.
 */
const makers = {
  openai: createOpenAI,
  anthropic: createAnthropic,
  compatible: (settings: { baseURL: string; apiKey: string; fetch?: typeof fetch }) =>
    createOpenAICompatible({ name: "compatible", includeUsage: true, ...settings }),
};

type Maker = keyof typeof makers;

const stops: (() => Promise<void>)[] = [];

afterEach(async () => {
  // `splice(0)` empties the list while it hands out its entries, so no server is stopped again
  // after the next test.
  await Promise.all(stops.splice(0).map((stop) => stop()));
});

/** A window whose models answer by a script. Here a token is a character. */
const startEngine = async (
  script: Parameters<typeof startModelServer>[0],
  { maxContextWindowTokens = 100_000, kind = "openai" as Maker } = {},
) => {
  const server = await startModelServer(script);
  stops.push(server.stop);
  const providerKind = getAiProviderKind()(kind);

  const provider = getFeature({
    id: "scripted-provider",
    // Stands in for what the engine expects from outside: a token counter, a profile, a
    // configuration, a caching strategy and a model.
    register: (di) =>
      di.register(
        provide(countTokensInjectionToken, () => async (text) => text.length),
        getInjectable({
          id: "profiles",
          injectionToken: aiProfileProviderInjectionToken,
          instantiate: () =>
            computed(() => [
              {
                id: "profile",
                name: "Scripted",
                aiModelId: "scripted",
                aiProviderInstanceId: "instance",
                aiProviderKind: providerKind,
              },
            ]),
        }),
        getInjectable({
          id: "configuration",
          injectionToken: aiModelConfigurationInjectionToken.for(providerKind),
          // The size of the context window is the setting tests vary. The limit for a skill's
          // result depends on it as well.
          instantiate: () => ({ maxContextWindowTokens, maxOutputTokens: 100, temperature: 0 }),
        }),
        getInjectable({
          id: "caching",
          injectionToken: promptCachingStrategyInjectionToken.for("anthropic"),
          // Registered for "anthropic" whatever kind the test runs with, so the other kinds find
          // no strategy and must send no cache marks.
          instantiate: () => ({
            cacheControl: { anthropic: { cacheControl: { type: "ephemeral" } } },
          }),
        }),
        getInjectable({
          id: "model",
          injectionToken: aiModelInjectionToken.for(providerKind),
          // Passes on the fetch that the engine made for the provider instance, so requests take
          // the way through the connected processes. The key is left out when there is none, so
          // that the SDK uses its own.
          instantiate:
            () =>
            ({ fetch }) =>
              makers[kind]({ baseURL: server.address, apiKey: "key", ...(fetch && { fetch }) }),
        }),
      ),
  });

  const { window } = await connectProcesses({
    main: [fetchMainFeature],
    window: [fetchWindowFeature, aiEngineFeature, provider],
  });

  // Asks one question by default and never throws for a failed answer: the error is returned
  // beside the events, so a test can check both.
  const ask = async ({
    messages = [getMessage("question", "Why?")],
    skills = [] as readonly AiSkill[],
    abortSignal = new AbortController().signal,
    onSkillInvocation = (() => {}) as AgentCallbacks["onSkillInvocation"],
  } = {}) => {
    const events: string[] = [];
    const succeeded: string[] = [];

    const callbacks: AgentCallbacks = {
      onFragment: (text) => events.push(text),
      onSkillInvocation: (event) => {
        events.push(`calls ${event.skill.kind}`);
        onSkillInvocation(event);
      },
      // The invocation ids are kept apart from the events, since only one test compares them and
      // they differ from run to run.
      onSkillSuccess: ({ skill, invocation }) => {
        events.push(`${skill.kind} succeeded`);
        succeeded.push(invocation.id);
      },
      onSkillFailure: ({ skill }) => events.push(`${skill.kind} failed`),
      onMessagesLeftOut: (id) => events.push(`reads from ${id}`),
    };

    const answering = window.inject(callAgentForInjectionToken)(callbacks)({
      messages,
      abortSignal,
      aiProfileId: "profile",
      skills,
      directives: [{ getContent: () => "Be kind." }, { getContent: () => "Be short." }],
    });

    let error: unknown;
    const answer = await answering.catch((thrown) => {
      error = thrown;
    });

    return { events, succeeded, answer, error };
  };

  return { ask, requests: server.requests };
};

const getMessage = (
  id: string,
  text: string,
  kind: MessageKind = userMessageKind,
): ChatMessage => ({
  id,
  kind,
  messageParts: [{ id: `part-${id}`, kind: "text", text }],
});

/**
 * The pattern allows lowercase letters only, so "web" is valid and "WEB" is refused before the
 * skill is invoked.
 */
const look: AiSkill<{ readonly pod: string }> = {
  kind: getAiSkillKind()("look"),
  description: "Looks at a pod.",
  parameters: {
    type: "object",
    required: ["pod"],
    properties: { pod: { type: "string", pattern: "^[a-z]+$" } },
  },
  invoke: async ({ pod }) => `${pod} is out of memory`,
};

const getCall = (parameters: unknown, name = "look"): ScriptedAnswer => ({
  calls: [{ name, parameters }],
});

it.each<Maker>(["openai", "anthropic", "compatible"])(
  "answers with what a skill has found, by %s",
  async (kind) => {
    // The first answer has text and a call, the second is given once the model has the result. The
    // message joins the texts of both steps.
    const { ask, requests } = await startEngine(
      [{ text: "I look.", ...getCall({ pod: "web" }) }, { text: ["Too little ", "memory."] }],
      { kind },
    );

    expect(await ask({ skills: [look] })).toMatchObject({
      events: ["I look.", "calls look", "look succeeded", "Too little ", "memory."],
      answer: {
        message: "I look.Too little memory.",
        usage: { inputTokens: 200, outputTokens: 40, totalTokens: 240 },
      },
    });
    // The body is JSON text, so a line break appears in it as a backslash and an n.
    expect(requests[0]?.body).toContain("Be kind.\\n\\nBe short.");
    expect(requests[1]?.body).toContain("web is out of memory");
    // Only the kind with a caching strategy marks its request, here in two places.
    expect(requests[1]?.body.match(/"cache_control"/g) ?? []).toHaveLength(
      kind === "anthropic" ? 2 : 0,
    );
  },
);

it("tells the model why a call came to nothing, and lets it go on", async () => {
  // Five calls come to nothing or just fit, each for another reason: invalid parameters, a thrown
  // error, a result too big, one at the limit, and a missing confirmation. The answer to each is
  // looked for in the request that follows it.
  const { ask, requests } = await startEngine(
    [
      getCall({ pod: "WEB" }),
      getCall({ pod: "failing" }),
      getCall({ pod: "big" }),
      getCall({ pod: "edge" }),
      getCall({ pod: "web" }, "act"),
      { text: "I give up." },
    ],
    { maxContextWindowTokens: 2000 },
  );
  const invoke = vi.fn(async ({ pod }: { readonly pod: string }) => {
    if (pod === "failing") {
      throw new Error("There is no such pod");
    }

    // A token is a character here, and a window of 2000 allows a result of 1200. So 1201
    // characters are one too many, and "edge" still passes.
    return "x".repeat(pod === "big" ? 1201 : 1200);
  });
  const act = { ...look, kind: getAiSkillKind()("act"), requiresConfirmation: true, invoke };

  const { events } = await ask({
    skills: [{ ...look, invoke }, act],
    // Cancels only the skill that asks for confirmation. The others go on without one.
    onSkillInvocation: ({ confirmation }) => confirmation.isRequired && confirmation.cancel(),
  });

  // The first failure has no "calls look" before it, because invalid parameters are found before
  // the invocation is reported.
  expect(events).toEqual([
    "look failed",
    ...["calls look", "look failed"],
    ...["calls look", "look failed"],
    ...["calls look", "look succeeded"],
    ...["calls act", "act failed"],
    "I give up.",
  ]);
  // Invoked for "failing", "big" and "edge". Neither the invalid call nor the cancelled one gets
  // that far.
  expect(invoke).toHaveBeenCalledTimes(3);
  expect(requests[1]?.body).toContain("Errors:\\n\\n- /pod: must match pattern");
  expect(requests[2]?.body).toContain("There is no such pod");
  expect(requests[3]?.body).toContain("(1201 out of 1200 supported)");
  expect(requests[5]?.body).toContain("cancelled due missing user confirmation");
});

it("has an id of its own for each call, whatever the model names it", async () => {
  // The model names both calls "0". If that id were used, the second call could not be told from
  // the first, and its failure would be dropped as already reported.
  const call = { name: "look", parameters: { pod: "web" }, id: "0" };
  const { ask } = await startEngine([{ calls: [call] }, { calls: [call] }, { text: "Done." }], {
    kind: "compatible",
  });
  const called: string[] = [];

  const { succeeded } = await ask({
    skills: [look],
    onSkillInvocation: ({ invocation }) => void called.push(invocation.id),
  });

  expect(called).not.toContain("0");
  expect(new Set(called).size).toBe(2);
  // Success must be reported under the same ids as the invocation, in the same order.
  expect(succeeded).toEqual(called);
});

it.each<[string, ScriptedAnswer, RegExp]>([
  ["length", { text: "Cut", finish: "length" }, /^This response was cut off: it is as long as/],
  ["filter", { text: "Cut", finish: "content_filter" }, /^This response .* by a content filter/],
  ["steps", getCall({ pod: "web" }), /^The assistant has stopped after 100 steps/],
])("says that an answer was cut off by its %s", async (_by, answer, reason) => {
  // In the case of the steps, the single scripted answer has to serve for each request, so that
  // the model keeps calling the skill until it reaches 100 steps.
  const { ask } = await startEngine([answer], { kind: "compatible" });

  expect((await ask({ skills: [look] })).answer?.cutOffReason).toMatch(reason);
});

it("ends at once when the user stops it, whatever it waits for", async () => {
  const { ask } = await startEngine([getCall({ pod: "web" })]);
  const signals: AbortSignal[] = [];

  // The first round stops while the confirmation is open, so the skill is never invoked. The
  // second stops from inside the running skill.
  for (const isAsking of [true, false]) {
    const stopping = new AbortController();
    const invoke = vi.fn((_parameters: unknown, { signal }: { signal: AbortSignal }) => {
      signals.push(signal);
      stopping.abort();

      // This promise never settles, so the answer can end only if the engine itself reacts to the
      // abort.
      return new Promise<never>(() => {});
    });

    const { error, events } = await ask({
      skills: [{ ...look, requiresConfirmation: isAsking, invoke }],
      abortSignal: stopping.signal,
      onSkillInvocation: () => isAsking && stopping.abort(),
    });

    expect(error).toMatchObject({ name: "AbortError" });
    // A stop is not a failure of the skill, so no "look failed" may follow.
    expect(events).toEqual(["calls look"]);
    expect(invoke).toHaveBeenCalledTimes(isAsking ? 0 : 1);
  }

  // Only the second round invokes the skill, hence one signal, and the skill must see it as
  // aborted.
  expect(signals.map(({ aborted }) => aborted)).toEqual([true]);
});

it.each<[ScriptedAnswer, RegExp]>([
  [{ status: 401 }, /^Authentication failed\. Please check your API key/],
  [{ status: 429 }, /^Too many requests\. Please wait/],
  [{ text: "Cut", breaksOff: true }, /^Could not connect .* check your network/],
  [{ text: ["Cut ", "later"], pause: 30, breaksOff: true }, /^Could not connect .* check your/],
  [{ rubbish: "data: <html>\n\n" }, /sent something that is no answer\. Please check/],
  [{ rubbish: "<html>Login</html>" }, /sent something that is no answer\. Please check/],
  [{}, /^The model gave no answer\. Please try again/],
])("says what to do when a model answers with %j", async (answer, told) => {
  const { ask } = await startEngine([answer], { kind: "compatible" });

  // The error is caught by `ask` and turned into the text that the user reads, which is what these
  // patterns check.
  expect(getUserFriendlyErrorMessage((await ask()).error)).toMatch(told);
});

it("leaves out what no longer fits, the oldest first", async () => {
  const { ask, requests } = await startEngine(
    [getCall({ pod: "first" }), getCall({ pod: "second" }), { text: "Done." }],
    { maxContextWindowTokens: 2000 },
  );
  // The long messages have 907 and 906 characters, which are as many tokens here. Together with
  // the rest they are too much for the window of 2000.
  const messages = [
    getMessage("old", `oldest ${"x".repeat(900)}`),
    getMessage("answer", "answer", assistantMessageKind),
    getMessage("newer", `newer ${"x".repeat(900)}`),
    getMessage("question", "Why?"),
  ];
  // The results have 1006 and 1007 tokens. Each is below the limit of 1200, but both together are
  // more than the whole window.
  const invoke = async ({ pod }: { readonly pod: string }) => `${pod} ${"y".repeat(1000)}`;

  const { events } = await ask({ messages, skills: [{ ...look, invoke }] });

  // The start moves on as results come in: first to "newer", later to the question itself.
  expect(events).toContain("reads from newer");
  expect(events).toContain("reads from question");
  expect(requests[0]?.body).toMatch(/newer x.*Why\?/);
  // The short answer goes too, although it has only six characters, so that what is left begins
  // with a message of the user.
  expect(requests[0]?.body).not.toMatch(/oldest|answer/);
  // The question stays, the first result gives way to a note that something is left out, and the
  // second result is there in full view of the model.
  expect(requests[2]?.body).toMatch(/Why\?.*is left out.*second y/);
});
