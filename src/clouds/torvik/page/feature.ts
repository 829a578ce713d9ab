/*
 * Registers the page's side of Torvik: accounts, preferences, menu items, dialogs and removal,
 * together with the shared features they need.
 */
import { cloudAccountsPageFeature } from "#clouds/accounts/page/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { modalStackFeature } from "#ui/components/modal-stack/feature.ts";
import { torvikFeature } from "../feature.ts";
import * as accounts from "./accounts.ts";
import * as integration from "./integration.tsx";
import * as menu from "./menu.tsx";
import * as modals from "./modals.tsx";
import * as removing from "./removing.ts";

/** Lets the user add clusters of Torvik, and sign in to them again. */
export const torvikRendererFeature = getFeature({
  id: "torvik-renderer-feature",
  // The two forms and the approval screen are not in the list, as their modules export components
  // and no injectables.
  register: (di) =>
    registerInjectablesFromModules(di, [accounts, integration, menu, modals, removing]),
  dependencies: [cloudAccountsPageFeature, modalStackFeature, torvikFeature],
});
