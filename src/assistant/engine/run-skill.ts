/*
 * Carries one call of a skill from the model's parameters to an outcome that the model can read.
 * The parameters are validated first, then the user is told of the call and asked where the skill
 * requires it, and only then is the skill invoked and its result measured. Bad parameters, a
 * refusal, a failing skill and an oversized result each come back as an error text instead of
 * being thrown, so that the model can react to them.
 */
import type {
  AgentCallbacks,
  AiSkill,
  validateJsonSchemaInjectionToken,
} from "#core/ai-engine/contracts.ts";
import type { FactoryFor } from "#core/container/alias.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { type Result, result } from "#core/utilities/results/result.ts";

/** The outcome of a call, for the model: what the skill gave, or why there is nothing. */
export type SkillOutcome = Result<unknown, string>;

/** How a result reads for a model, and so how long it is. */
export const getTextOfSkillResult = (value: unknown): string =>
  typeof value === "string" ? value : (JSON.stringify(value) ?? "");

type Options = Pick<AgentCallbacks, "onSkillInvocation" | "onSkillFailure"> & {
  readonly maxContextWindowTokens: number;
  readonly abortSignal: AbortSignal;
  readonly countTokens: (text: string) => Promise<number>;
  readonly validateJsonSchema: ReturnType<FactoryFor<typeof validateJsonSchemaInjectionToken>>;
};

/** Does what a model asks for, as far as the user lets it. Nothing of it ends the answer. */
export const runSkill =
  ({ countTokens, validateJsonSchema, ...options }: Options) =>
  async (skill: AiSkill, id: string, parameters: unknown): Promise<SkillOutcome> => {
    // Comes before the confirmation, so that the user is not asked about a call that could not run
    // anyway.
    const validation = validateJsonSchema(parameters, skill.parameters);

    if (!validation.isOk) {
      // One line for each violation, such as "- /name: must be string", so that the model can
      // correct them all in its next call.
      const violations = validation.error.map(([path, message]) => `- ${path}: ${message}`);

      return result.error(`Invalid parameters for tool. Errors:\n\n${violations.join("\n")}`);
    }

    // Waits until the user confirms or cancels. Only the first of the two counts, as a promise
    // settles once.
    const isConfirmed = await new Promise<boolean>((resolve) => {
      const { requiresConfirmation: isRequired = false } = skill;
      const confirm = () => resolve(true);
      const cancel = () => resolve(false);

      options.onSkillInvocation({
        skill,
        invocation: { id, parameters },
        confirmation: isRequired ? { isRequired, confirm, cancel } : { isRequired },
      });

      // The callback has been told of the call by now, also when nobody needs to confirm it.
      if (!isRequired) {
        confirm();
      }
    });

    if (!isConfirmed) {
      return result.error("Tool invocation cancelled due missing user confirmation.");
    }

    try {
      const value = await skill.invoke(parameters as never, { signal: options.abortSignal });
      // Measures the same text that the model is given for a successful result, not the raw value.
      const count = await countTokens(getTextOfSkillResult(value));
      // One result may take 60 percent of the context window, which leaves room for the rest of
      // the conversation: 76,800 tokens of 128,000. Rounding to two decimals keeps the number
      // readable in the message below.
      const limit = Math.round(options.maxContextWindowTokens * 0.6 * 100) / 100;

      if (count <= limit) {
        return result.ok(value);
      }

      const errorMessage = `Tool result was too big with too many tokens (${count} out of ${limit} supported). Try to give the tool more specific parameters to make the result smaller.`;
      options.onSkillFailure({
        skill,
        invocation: { id, errorMessage, usage: { outputTokens: count } },
      });

      return result.error(errorMessage);
    } catch (error) {
      // Also reached when counting the tokens fails, in which case the skill has already run.
      return result.error(formatUnknownError(error));
    }
  };
