import type { ComponentProps } from "react";
import { getInjectionTokenComponent2 } from "#core/container/components/injection-token-component.tsx";
import { getMaterialIcon, type NamedIcon } from "#ui/components/icons/named-icons.tsx";

// For whatever leads the user to a conversation with his AI tool

/** The icon of the tool in use. */
export const EffectiveAiToolIcon = getInjectionTokenComponent2<ComponentProps<NamedIcon>>({
  id: "effective-ai-tool-icon-component",
})();

/** The name of the tool in use. */
export const EffectiveAiToolName = getInjectionTokenComponent2<object>({
  id: "effective-ai-tool-name-component",
})();

/** Names the tool that an action asks, for tooltips. */
export const AskAiToolLabel = getInjectionTokenComponent2<object>({ id: "ask-ai-tool-label" })();

/** The icon of the assistant itself, whatever tool the user has. */
export const OrvexIcon = getMaterialIcon("assistant");
