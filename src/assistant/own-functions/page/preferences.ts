/*
 * Lets AI tools open the preferences, at a given page or without naming one. The page is checked
 * against the visible navigation items before anything is shown, so a wrong name changes nothing
 * on the user's screen.
 */
import {
  getAskAiFunctionInjectableBunch,
  getAskAiFunctionKind,
} from "#core/ask-ai-functions/contracts.ts";
import { isVisible } from "#core/utilities/contributions/contributions.ts";
import {
  preferenceNavigationItemInjectionToken,
  showPreferencesInjectionToken,
} from "#workspace/preferences/contracts.ts";

export const showPreferencesFunction = getAskAiFunctionInjectableBunch({
  kind: getAskAiFunctionKind<{ readonly page?: string }>()("show-preferences"),
  offeredIn: "every-conversation",
  description:
    "Shows the user a page of Ostrel's preferences, for him to change something there himself.",
  inputDescription:
    '`page` (string, optional): the page, such as "app", "proxy", "editor", "terminal", "integrations", "external-tools", "extensions-preferences" or "telemetry". The page that he has seen last when left out.',
  inputSchema: { properties: { page: { type: "string" } } },
  outputDescription: "Nothing. Resolves once the page shows; fails when there is no such page.",
  invoke: {
    consumptions: [preferenceNavigationItemInjectionToken, showPreferencesInjectionToken],
    instantiate:
      (di) =>
      () =>
      async ({ page }) => {
        // Hidden pages are left out here, so they are neither accepted below nor named in the
        // error.
        const pages = di
          .injectMany(preferenceNavigationItemInjectionToken)()
          .filter((page) => isVisible(page));

        // Leaving out the page skips this check. The error lists the valid ids, from which a tool
        // can pick one and try again.
        if (page !== undefined && !pages.some(({ pathId }) => pathId === page)) {
          throw new Error(
            `There is no page "${page}". The pages are ${pages.map(({ pathId }) => pathId).join(", ")}.`,
          );
        }

        await di.inject(showPreferencesInjectionToken)()(page);
      },
  },
});
