/*
 * Gives the agent mode a skill that searches the internet by reading DuckDuckGo's page of results
 * as if it were an ordinary web page. The model gets the text of that page and picks out the
 * results itself; nothing here parses them. As with the fetch skill, the kind links the skill to
 * its directive, its disclaimer and its label in the chat.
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
import { getInjectable } from "#core/container/injectable.ts";
import { getMessageContentOfSkill } from "./labelled-call.tsx";
import { createWebPageReaderInjectable, WebContentDisclaimer } from "./web-pages.ts";

type Parameters = { readonly query: string };

/**
 * Exported, like the kind of the fetch skill, so that other modules can refer to the skill without
 * repeating its name.
 */
export const internetSearchSkillKind = getAiSkillKind()("internet-search");

/** A page of results without scripts. */
const resultsPage = "https://lite.duckduckgo.com/lite/";

export const internetSearchSkillInjectable = getInjectable({
  id: "internet-search-skill",
  injectionToken: aiSkillInjectionToken.for(universalAiChatKind).for(aiChatModeIdForAgentMode),
  instantiate: (di): AiSkill<Parameters> => {
    // The reader is made once with the skill and used for its later calls.
    const read = di.inject(createWebPageReaderInjectable)();

    return {
      kind: internetSearchSkillKind,
      description: "Search Internet for content.",
      requiresConfirmation: true,
      parameters: {
        type: "object",
        required: ["query"],
        additionalProperties: false,
        properties: { query: { type: "string", description: "Search query" } },
      },
      // The encoding keeps the query in one parameter: "a&b c" becomes "a%26b%20c", where a bare
      // "&" would end it early. The last parameter fixes the region, so that results don't depend
      // on where the user is. The text is returned whole, without the limit on length that the
      // fetch skill sets.
      invoke: ({ query }) => read(`${resultsPage}?q=${encodeURIComponent(query)}&kl=us-en`),
    };
  },
});

export const internetSearchDirectiveInjectable = getInjectable({
  id: "internet-search-directive",
  injectionToken: aiSkillDirectiveInjectionToken.for(internetSearchSkillKind),
  lifecycle: aiProviderInstanceLifecycle,
  instantiate: () => ({
    orderNumber: 2,
    // The text also asks for further links to be fetched, which this skill can't do, as it takes a
    // query and no URL. That part relies on the fetch skill.
    getContent: () =>
      `You CANNOT successfully complete this task without using ${internetSearchSkillKind} tool to verify your understanding Kubernetes and third party software is up to date. You must use the ${internetSearchSkillKind} tool to search duckduckgo for how to properly use kubernetes, third party software, frameworks, dependencies, etc. every single time you investigate one. It is not enough to just search, you must also read the content of the pages you find and recursively gather all relevant information by fetching additional links until you have all the information you need.`,
  }),
});

/**
 * The results are text from the web as well, so they carry the same disclaimer as a fetched page.
 */
export const InternetSearchSkillDisclaimer = getInjectableComponent({
  id: "internet-search-skill-disclaimer",
  injectionToken: aiSkillDisclaimerInjectionToken.for(internetSearchSkillKind),
  Component: WebContentDisclaimer,
});

export const InternetSearchSkillMessageContent = getMessageContentOfSkill(
  internetSearchSkillKind,
  "Search internet:",
  ({ query }: Parameters) => query,
);
