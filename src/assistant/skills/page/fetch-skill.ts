/*
 * Gives the agent mode a skill that reads a web page and returns a part of its text. Four pieces
 * belong together through fetchSkillKind: the skill, a directive that urges the model to use it, a
 * disclaimer, and the label of a call in the chat. The skill is declared to require confirmation,
 * and leaves the reading itself to the reader that it shares with the internet search.
 */
import {
  aiChatModeIdForAgentMode,
  aiSkillDisclaimerInjectionToken,
  universalAiChatKind,
} from "#core/ai-chat/contracts.ts";
import {
  type AiSkill,
  aiProviderInstanceLifecycle,
  aiSkillDirectiveInjectionToken,
  aiSkillInjectionToken,
  getAiSkillKind,
} from "#core/ai-engine/contracts.ts";
import { getInjectableComponent } from "#core/container/components/injectable-component.tsx";
import { getInjectable, make } from "#core/container/injectable.ts";
import { getMessageContentOfSkill } from "./labelled-call.tsx";
import { createWebPageReaderInjectable, WebContentDisclaimer } from "./web-pages.ts";

type Parameters = {
  readonly url: string;
  readonly maxLength?: number;
  readonly startIndex?: number;
};

export const fetchSkillKind = getAiSkillKind()("fetch-url");

/** The characters that are given of a page at once. */
export const reasonableMaxLengthInjectable = make("reasonable-max-length", () => 5000);

export const fetchSkillInjectable = getInjectable({
  id: "fetch-skill",
  injectionToken: aiSkillInjectionToken.for(universalAiChatKind).for(aiChatModeIdForAgentMode),
  instantiate: (di): AiSkill<Parameters> => {
    // Made once with the skill, so later calls use the same reader.
    const read = di.inject(createWebPageReaderInjectable)();
    // The schema below tells the model of this default as "5000 characters", so the two have to
    // change together.
    const reasonableMaxLength = di.inject(reasonableMaxLengthInjectable);

    return {
      kind: fetchSkillKind,
      description: "Fetch URL contents",
      requiresConfirmation: true,
      parameters: {
        type: "object",
        required: ["url"],
        additionalProperties: false,
        properties: {
          url: {
            type: "string",
            pattern: "^https?://.+",
            description: "URL to fetch. Must be a valid URL starting with http:// or https://",
          },
          maxLength: {
            type: "number",
            description: "Maximum length of the content to return. Defaults to 5000 characters.",
          },
          startIndex: {
            type: "number",
            description: "Index to start fetching content from. Defaults to 0.",
          },
        },
      },
      invoke: async ({ url, maxLength = reasonableMaxLength, startIndex = 0 }) => {
        const text = await read(url);

        // The model pages through a long text by moving startIndex: with 5000 and the default
        // length it gets the characters 5000 to 9999. A start beyond the end gives an empty text.
        // Each part calls the reader again, so a page that changes in between may leave gaps or
        // repeats.
        return text.slice(startIndex, startIndex + maxLength);
      },
    };
  },
});

export const fetchDirectiveInjectable = getInjectable({
  id: "fetch-directive",
  injectionToken: aiSkillDirectiveInjectionToken.for(fetchSkillKind),
  lifecycle: aiProviderInstanceLifecycle,
  // The directive of the internet search has the number 2.
  instantiate: () => ({
    orderNumber: 1,
    // The name of the tool is filled in from the kind, so that the text can't come to name another
    // tool than the one offered.
    getContent: () => `THE PROBLEM CAN NOT BE SOLVED WITHOUT EXTENSIVE INTERNET RESEARCH.
You must use the "${fetchSkillKind}" tool to recursively gather all information from URL's provided to you by the user, as well as any links you find in the content of those pages.
Your knowledge on everything is out of date because your training date is in the past.`,
  }),
});

export const FetchSkillDisclaimer = getInjectableComponent({
  id: "fetch-skill-disclaimer",
  injectionToken: aiSkillDisclaimerInjectionToken.for(fetchSkillKind),
  Component: WebContentDisclaimer,
});

/**
 * The label shows the whole URL, so the user sees which page a call is for.
 */
export const FetchSkillMessageContent = getMessageContentOfSkill(
  fetchSkillKind,
  "Fetch URL:",
  ({ url }: Parameters) => url,
);
