/*
 * Makes the function that sends a conversation to a model and reports what happens through
 * callbacks. It looks up the profile, then prepares the model, its configuration and the messages
 * side by side, and hands all of it to `streamAnswer`. Skills go through `runSkill`, which shares
 * the abort signal, the token counter and the failure callback with the stream.
 */
import {
  type AiProfile,
  aiFetchForInjectionToken,
  aiModelConfigurationInjectionToken,
  aiModelInjectionToken,
  aiProfileInjectionToken,
  callAgentForInjectionToken,
  contextPayloadMapperInjectionToken,
  promptCachingStrategyInjectionToken,
  type SkillFailureEvent,
  validateJsonSchemaInjectionToken,
} from "#core/ai-engine/contracts.ts";
import { AiModelInstantiationError } from "#core/ai-engine/errors/contracts.ts";
import { getRandomIdInjectionToken } from "#core/basics/contracts.ts";
import { make, provide } from "#core/container/injectable.ts";
import { withErrorLoggingUnlessInjectionToken } from "#core/logging/contracts.ts";
import { asNonReactive } from "#core/utilities/reactive/reactive.ts";
import { countTokensInjectionToken } from "./contracts.ts";
import { toModelMessages } from "./model-messages.ts";
import { runSkill } from "./run-skill.ts";

export const createModelInjectable = make("create-ai-model", (di) =>
  di.inject(withErrorLoggingUnlessInjectionToken)(AiModelInstantiationError)(
    async ({ id, name, aiModelId, aiProviderKind, aiProviderInstanceId }: AiProfile) => {
      // Only the first provider registered for the kind is used. None at all is an expected case
      // with an error of its own, which is why `injectMany` is used.
      const [getProvider] = di.injectMany(aiModelInjectionToken.for(aiProviderKind));

      if (!getProvider) {
        throw new AiModelInstantiationError(
          `The provider of "${name}" is not there any more. Please choose another model.`,
        );
      }

      const fetch = di.inject(aiFetchForInjectionToken)(aiProviderInstanceId);
      const provider = await getProvider({ profileId: id, fetch });

      return provider.languageModel(aiModelId);
    },
  ),
);

export const callAgentInjectable = provide(callAgentForInjectionToken, (di) => {
  const createModel = di.inject(createModelInjectable);
  const countTokens = di.inject(countTokensInjectionToken);

  const describeContext = (kind: string, payload: unknown) =>
    di.inject(contextPayloadMapperInjectionToken.for(kind))(payload as never);

  return (callbacks) =>
    async ({ messages, abortSignal, aiProfileId, skills, directives }) => {
      // Read once for the whole call, so a later change of the profile does not affect an answer
      // under way.
      const profile = asNonReactive(di.inject(aiProfileInjectionToken, aiProfileId));

      if (!profile) {
        throw new AiModelInstantiationError(
          "It looks like Ostrel AI hasn't been configured yet. Please check your settings to enable AI support.",
        );
      }

      const { aiProviderKind } = profile;
      // Nothing here depends on another result, so the slowest one sets the waiting time. If one
      // rejects, the call fails before anything is streamed.
      const [model, configuration, told, { streamAnswer }] = await Promise.all([
        createModel(profile),
        di.inject(aiModelConfigurationInjectionToken.for(aiProviderKind), aiProfileId),
        toModelMessages(messages, describeContext),
        // Windows without a conversation do without it.
        import("./stream-answer.ts"),
      ]);
      const [caching] = di.injectMany(promptCachingStrategyInjectionToken.for(aiProviderKind));

      // A result that is too big is known of before the model hears that the call has failed.
      const failedCalls = new Set<string>();
      const onSkillFailure = (event: SkillFailureEvent) => {
        // The stream and `runSkill` both get this callback and may report the same call. The first
        // report goes through, and later ones with that invocation id are dropped.
        if (!failedCalls.has(event.invocation.id)) {
          failedCalls.add(event.invocation.id);
          callbacks.onSkillFailure(event);
        }
      };

      // The system text is built from the trimmed directives without the empty ones. "Be kind."
      // and "Be short." become two paragraphs with a blank line between them.
      return streamAnswer({
        ...callbacks,
        onSkillFailure,
        model,
        configuration,
        cacheControl: caching?.cacheControl,
        system: directives
          .map((directive) => directive.getContent().trim())
          .filter(Boolean)
          .join("\n\n"),
        messages: told.map(({ message }) => message),
        skills,
        runSkill: runSkill({
          ...callbacks,
          onSkillFailure,
          abortSignal,
          countTokens,
          maxContextWindowTokens: configuration.maxContextWindowTokens,
          validateJsonSchema: di.inject(validateJsonSchemaInjectionToken),
        }),
        abortSignal,
        countTokens,
        getRandomId: di.inject(getRandomIdInjectionToken),
        // The index counts in `told`, whose order `messages` keeps, so it leads back to the id of
        // a chat message. An index past the end gives an empty id.
        onMessagesLeftOut: (firstIndex) =>
          callbacks.onMessagesLeftOut?.(told[firstIndex]?.id ?? ""),
      });
    };
});
