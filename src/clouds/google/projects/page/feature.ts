/*
 * Gathers the modules of this folder that export injectables, and names the features that they
 * build on, such as the modal stack for the dialog and telemetry for what it reports.
 */
import { cloudAccountsPageFeature } from "#clouds/accounts/page/feature.ts";
import { gkeEntityFeature } from "#clouds/google/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { tellingTelemetryFeature } from "#core/telemetry/feature.ts";
import { linkFeature } from "#ui/components/links/feature.ts";
import { modalStackFeature } from "#ui/components/modal-stack/feature.ts";
import * as accounts from "./accounts.ts";
import * as addModal from "./add-modal.tsx";
import * as integration from "./integration.tsx";
import * as navigatorKinds from "./navigator-kinds.ts";
import * as problems from "./problems.tsx";
import * as removing from "./removing.ts";
import * as renaming from "./renaming.ts";
import * as signIn from "./sign-in.ts";

/** Lets the user add projects of Google Cloud, and change them. */
export const gkeRendererFeature = getFeature({
  id: "gke-renderer-feature",
  // Whole modules are handed over, so an injectable has to be exported from one of them to be
  // registered. A new module has to be added to this list; one that exports just a component, such
  // as the sign-in content, is left out.
  register: (di) =>
    registerInjectablesFromModules(di, [
      accounts,
      addModal,
      integration,
      navigatorKinds,
      problems,
      removing,
      renaming,
      signIn,
    ]),
  dependencies: [
    cloudAccountsPageFeature,
    gkeEntityFeature,
    linkFeature,
    modalStackFeature,
    tellingTelemetryFeature,
  ],
});
