/*
 * Publishes to main the functions that a caller without a conversation may use, each with a name
 * for its tool. The list is a computed value, so it follows the declared functions, their owners
 * and whether they are offered. Names come from the same helper as those of skills, with the
 * common prefix cut off.
 */
import { computed } from "mobx";
import {
  type AskAiFunctionOfferedToMcp,
  askAiFunctionsOfferedToMcpChannel,
} from "#core/ask-ai-functions/contracts.ts";
import { getComputedChannelObserverInjectable } from "#core/computed-channels/contracts.ts";
import { applicationWindowOnly } from "#core/container/window-only.ts";
import { functionSkillPrefix, nameSkills, ownOwnerName } from "../skills.ts";
import {
  isOfferedToInjectable,
  offeredFunctionsInjectable,
  ownerOfScopesInjectable,
} from "./functions.ts";

/** MCP clients call functions by the names that these have as skills, as they know already whose they are. */
export const functionsOfferedToMcpObserverInjectable = getComputedChannelObserverInjectable(
  askAiFunctionsOfferedToMcpChannel,
  (di) => {
    const functions = di.inject(offeredFunctionsInjectable);
    const isOfferedTo = di.inject(isOfferedToInjectable);
    const ownerOf = di.inject(ownerOfScopesInjectable);

    return computed((): readonly AskAiFunctionOfferedToMcp[] => {
      const offered = functions.get().flatMap(({ id: functionId, declaration }) => {
        const { kind, description, inputDescription, outputDescription, scopeIds } = declaration;

        // The empty caller has no conversation, so only functions for every conversation can pass.
        // A call over MCP is judged the same way when it arrives.
        return isOfferedTo(declaration, {})
          ? [
              {
                kind,
                functionId,
                ownerName: ownerOf(scopeIds),
                description,
                inputDescription,
                outputDescription,
              },
            ]
          : [];
      });
      // Given the whole list at once, as names that clash are numbered: the second "acme-search"
      // becomes "acme-search-2". The names come back in the order of the list and are matched by
      // index below.
      const names = nameSkills(offered);

      // "ostrel-function-acme-search" becomes "acme-search". The default owner is filled in only
      // after naming, so the application's own functions carry no owner in their names: kind
      // "search" gives just "search".
      return offered.map(({ kind: _, ownerName = ownOwnerName, ...described }, index) => ({
        ...described,
        ownerName,
        toolName: (names[index] ?? "").slice(functionSkillPrefix.length),
      }));
    });
  },
  { tags: [applicationWindowOnly] },
);
