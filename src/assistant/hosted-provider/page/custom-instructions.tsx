/*
 * Keeps the user's own instructions for the Ostrel GPT provider, lets them be edited in its
 * preferences and hands them to the model as a directive. All of this shares one persisted
 * observable box: the field reads and writes it, and the directive reads it. The setter and the
 * directive wait for the box to be loaded, while the field can be drawn before that.
 */
import { observable, runInAction } from "mobx";
import { observer } from "mobx-react";
import { preferencesOfAiProviderInjectionToken } from "#assistant/providers/contracts.ts";
import { universalAiChatKind } from "#core/ai-chat/contracts.ts";
import {
  aiDirectiveInjectionToken,
  aiProviderInstanceLifecycle,
} from "#core/ai-engine/contracts.ts";
import { getInjectableComponent } from "#core/container/components/injectable-component.tsx";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import { Input } from "#ui/components/inputs/input.tsx";
import { SectionBlock } from "#ui/components/layout/sections.tsx";
import { Div } from "#ui/elements/elements.ts";
import { ostrelGptSpecifier } from "../profiles.ts";

/**
 * The box holds a plain string, so deep observation is switched off; replacing the text is still
 * observed.
 */
export const customSystemPromptPersistedInjectable = make("custom-system-prompt-persisted", (di) =>
  di.inject(getPersistedInjectionToken)(
    ["ai-provider-for-ostrel-gpt", "custom-system-prompt"],
    observable.box("", { deep: false }),
  ),
);

/**
 * Resolves to the box itself and not to its text, so whoever awaits it can go on reading and
 * changing the current value.
 */
export const customSystemPromptStateInjectable = make("custom-system-prompt-state", (di) =>
  di.inject(customSystemPromptPersistedInjectable).promise(),
);

export const setCustomSystemPromptInjectable = make("set-custom-system-prompt", async (di) => {
  const state = await di.inject(customSystemPromptStateInjectable);

  // MobX expects changes of observable state to happen in an action, and so observers react once
  // the change is complete.
  return (text: string) => runInAction(() => state.set(text));
});

export const customSystemPromptAiDirectiveInjectable = getInjectable({
  id: "custom-system-prompt-ai-directive",
  injectionToken: aiDirectiveInjectionToken.for(universalAiChatKind).for(ostrelGptSpecifier),
  lifecycle: aiProviderInstanceLifecycle,
  // The text is read each time that getContent is called, so an edit takes effect without a new
  // instance of the directive. Reading it here once would freeze the instructions as they were at
  // that moment.
  instantiate: async (di) => {
    const state = await di.inject(customSystemPromptStateInjectable);

    return { orderNumber: 20, getContent: () => state.get() };
  },
});

/**
 * Wraps the shared input as an injectable component with an id of its own, which the field below
 * uses.
 */
export const InputButNotAwful = getInjectableComponent({
  id: "input-but-not-awful",
  Component: Input,
});

/**
 * Shown only as the placeholder, each in quotes and separated by commas. They are not part of the
 * instructions.
 */
const examples = [
  "Explain like I'm new to Kubernetes",
  "Check CRDs for more info",
  "Speak in Finnish",
];

/** The field for what the user wants to have told to the model before each conversation. */
export const CustomSystemPrompt = observer(() => {
  // Taken directly and not through its promise, so the field shows an empty text until the box is
  // there. As the component is an observer, it is drawn again when the text changes.
  const persisted = useInject(customSystemPromptPersistedInjectable);
  const setText = useInject(setCustomSystemPromptInjectable);

  return (
    <SectionBlock>
      <SectionBlock.Title>Custom instructions</SectionBlock.Title>
      <InputButNotAwful
        multiLine
        rows={5}
        aria-label="Custom instructions"
        value={persisted.reactive.current()?.get() ?? ""}
        placeholder={`E.g. ${examples.map((example) => `"${example}"`).join(", ")}`}
        onChange={setText}
      />
      <Div $color="textMuted" $font={{ size: "xs" }}>
        These instructions are appended to every prompt as a guidance to personalize and improve
        Ostrel Orvex responses.
      </Div>
    </SectionBlock>
  );
});

/**
 * Registered under the specifier of this provider, the same one that the directive above is
 * registered for.
 */
export const Preferences = getInjectableComponent({
  id: "preferences-for-ostrel-gpt",
  injectionToken: preferencesOfAiProviderInjectionToken.for(ostrelGptSpecifier),
  Component: () => (
    <Div $flex={{ direction: "vertical", gap: "m" }}>
      <CustomSystemPrompt />
    </Div>
  ),
});
