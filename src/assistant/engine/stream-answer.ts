import type { SharedV3ProviderOptions } from "@ai-sdk/provider";
import {
  type FinishReason,
  jsonSchema,
  type LanguageModel,
  type ModelMessage,
  stepCountIs,
  streamText,
  tool,
} from "ai";
import type {
  AgentAnswer,
  AgentCallbacks,
  AiModelConfiguration,
  AiSkill,
  TokenUsage,
} from "#core/ai-engine/contracts.ts";
import { getCauseOfAiError } from "#core/ai-engine/errors/contracts.ts";
import { isErrorObject } from "#core/utilities/errors/errors.ts";
import { rejectPromiseBy } from "#core/utilities/events/abort.ts";
import { noop } from "#core/utilities/values/defined.ts";
import { fitIntoWindow } from "./fit-into-window.ts";
import { getTextOfSkillResult, type SkillOutcome } from "./run-skill.ts";

const maxSteps = 100;

/** What has come of a call. The ids that models give their calls are often the same in the next conversation. */
type FinishedCall = { readonly id: string; readonly outcome: SkillOutcome };

/** A model sees its results as text, so that it reads a table as one. */
const toModelOutput = ({ outcome }: FinishedCall) =>
  outcome.isOk
    ? ({ type: "text", value: getTextOfSkillResult(outcome.value) } as const)
    : ({ type: "error-text", value: outcome.error } as const);

/** What is said of an answer that the model could not write to its end, by why it has finished. */
const cutOffReasons: Partial<Record<FinishReason, string>> = {
  length: "This response was cut off: it is as long as the model may write. Ask it to go on.",
  "content-filter": "This response was cut off by a content filter of the AI service.",
  // It would have gone on with what its calls have given.
  "tool-calls": `The assistant has stopped after ${maxSteps} steps. Ask it to go on.`,
};

/** Names of what the library throws when it can't read an answer. */
const unreadable = /^AI_(?:JSONParse|TypeValidation|InvalidResponseData|EmptyResponseBody)Error$/;

/** What the library says of broken answers is for its own developers. */
const toTellingError = (thrown: unknown): unknown => {
  const error = getCauseOfAiError(thrown);

  if (!isErrorObject(error)) {
    return error;
  }

  if (unreadable.test(error.name)) {
    return new Error(
      "The AI service sent something that is no answer. Please check its address and the model in Settings, or try again.",
      { cause: error },
    );
  }

  const hasBroken =
    error.message === "terminated" ||
    (error.name === "AI_APICallError" && "statusCode" in error && error.statusCode === 200);

  return hasBroken ? new Error("network error", { cause: error }) : error;
};

type Options = Omit<AgentCallbacks, "onSkillInvocation" | "onMessagesLeftOut"> & {
  readonly model: LanguageModel;
  readonly configuration: AiModelConfiguration;
  readonly cacheControl: SharedV3ProviderOptions | undefined;
  readonly system: string;
  readonly messages: readonly ModelMessage[];
  readonly skills: readonly AiSkill[];
  readonly runSkill: (skill: AiSkill, id: string, parameters: unknown) => Promise<SkillOutcome>;
  readonly abortSignal: AbortSignal;
  readonly countTokens: (text: string) => Promise<number>;
  readonly getRandomId: () => string;
  /** Called when the model can't read all messages any more, with the place of the first that it does. */
  readonly onMessagesLeftOut: (firstIndex: number) => void;
};

/** Lets a model write, call skills and write on, until it has nothing more to do. */
export const streamAnswer = async (options: Options) => {
  try {
    return await readAnswer(options);
  } catch (error) {
    options.abortSignal.throwIfAborted();

    throw toTellingError(error);
  }
};

const readAnswer = async ({
  model,
  configuration: { maxContextWindowTokens, ...settings },
  cacheControl,
  system,
  messages,
  skills,
  abortSignal,
  countTokens,
  ...options
}: Options): Promise<AgentAnswer> => {
  const skillsByKind = new Map(skills.map((skill) => [skill.kind, skill]));
  const tools = Object.fromEntries(
    Array.from(skillsByKind.values(), (skill) => [
      skill.kind,
      tool<unknown, FinishedCall>({
        description: skill.description,
        inputSchema: jsonSchema(skill.parameters),
        execute: async (parameters) => {
          const id = options.getRandomId();

          return { id, outcome: await options.runSkill(skill, id, parameters) };
        },
        toModelOutput: ({ output }) => toModelOutput(output),
      }),
    ]),
  );

  const counts = new WeakMap<ModelMessage, Promise<number>>();
  const count = (message: ModelMessage) => {
    const known = counts.get(message) ?? countTokens(JSON.stringify(message.content));
    counts.set(message, known);

    return known;
  };
  const descriptions = skills.map(({ description, parameters }) => ({ description, parameters }));
  const fixedTokens = await countTokens(`${system}${JSON.stringify(descriptions)}`);
  const limit = maxContextWindowTokens - settings.maxOutputTokens - fixedTokens;

  const { fullStream } = streamText({
    model,
    system: cacheControl
      ? { role: "system", content: system, providerOptions: cacheControl }
      : system,
    messages: [...messages],
    tools,
    stopWhen: stepCountIs(maxSteps),
    ...settings,
    abortSignal,
    prepareStep: async ({ messages: all }) => {
      const { firstIndex, messages: fitting } = await fitIntoWindow(all, { limit, count });
      const last = fitting.at(-1);

      if (firstIndex > 0) {
        options.onMessagesLeftOut(firstIndex);
      }

      return {
        messages:
          cacheControl && last
            ? [...fitting.slice(0, -1), { ...last, providerOptions: cacheControl }]
            : [...fitting],
      };
    },
    // It is thrown below. The library would write it to the console.
    onError: noop,
  });

  let message = "";
  let hasAnswered = false;
  let usage: TokenUsage = { inputTokens: 0, outputTokens: 0, totalTokens: 0 };
  let cutOffReason: string | undefined;
  const reading = fullStream[Symbol.asyncIterator]();
  const abort = rejectPromiseBy(abortSignal);

  for (;;) {
    const { done, value: part } = await Promise.race([reading.next(), abort]);

    if (done) {
      break;
    }

    switch (part.type) {
      case "text-delta":
        hasAnswered = true;
        message += part.text;
        options.onFragment(part.text);
        break;
      case "tool-result": {
        hasAnswered = true;
        const skill = skillsByKind.get(part.toolName);
        const { id, outcome } = part.output as FinishedCall;

        if (skill) {
          const invocation = { id, parameters: part.input };

          if (outcome.isOk) {
            options.onSkillSuccess({ skill, invocation });
          } else {
            options.onSkillFailure({
              skill,
              invocation: { ...invocation, errorMessage: outcome.error },
            });
          }
        }

        break;
      }
      case "finish": {
        const { inputTokens = 0, outputTokens = 0, totalTokens = 0 } = part.totalUsage;
        const { cacheReadTokens, cacheWriteTokens } = part.totalUsage.inputTokenDetails;
        usage = { inputTokens, outputTokens, totalTokens, cacheReadTokens, cacheWriteTokens };
        cutOffReason = cutOffReasons[part.finishReason];
        break;
      }
      case "error":
        throw part.error;
    }
  }

  abortSignal.throwIfAborted();

  if (!hasAnswered) {
    throw Object.assign(
      new Error(
        cutOffReason ?? "The model gave no answer. Please try again, or choose another model.",
      ),
      { name: "AI_NoContentGeneratedError" },
    );
  }

  return { message, usage, cutOffReason };
};
