/*
 * Registers the injectables of the Azure organization pages in two features. One covers the
 * catalog and the modals: adding, mending, renaming and removing organizations, plus what the AI
 * chat is told. The other covers the table among the integrations and depends on the first. The
 * modules are handed over whole, so a module that is added to this folder has to be imported and
 * listed here for its injectables to be registered by these features.
 */
import { cloudAccountsPageFeature } from "#clouds/accounts/page/feature.ts";
import { azureAKSFeature } from "#clouds/azure/feature.ts";
import { azureSsoFeature } from "#clouds/azure/sign-in/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { tellingTelemetryFeature } from "#core/telemetry/feature.ts";
import { kubernetesResourcesFeature } from "#resources/tabs/page/feature.ts";
import { integrationConnectorCommonFeature } from "#ui/components/connector-tables/feature.ts";
import { dropDownMenuFeature } from "#ui/components/drop-down-menu/feature.ts";
import { modalStackFeature } from "#ui/components/modal-stack/feature.ts";
import * as accounts from "./accounts.ts";
import * as addModal from "./add-modal.tsx";
import * as afterAdding from "./after-adding.ts";
import * as assistant from "./assistant.ts";
import * as clientSecretStep from "./client-secret-step.tsx";
import * as integration from "./integration.tsx";
import * as mending from "./mending.tsx";
import * as navigatorKinds from "./navigator-kinds.ts";
import * as removing from "./removing.ts";
import * as renaming from "./renaming.ts";
import * as signInStep from "./sign-in-step.tsx";

/** Lets the user add organizations of Azure, and change them. */
export const azureAKSRendererFeature = getFeature({
  id: "azure-aks-renderer-feature",
  // The integration module is left out of this list, because the connector feature below registers
  // it.
  register: (di) =>
    registerInjectablesFromModules(di, [
      accounts,
      addModal,
      afterAdding,
      assistant,
      clientSecretStep,
      mending,
      navigatorKinds,
      removing,
      renaming,
      signInStep,
    ]),
  dependencies: [
    azureAKSFeature,
    azureSsoFeature,
    cloudAccountsPageFeature,
    kubernetesResourcesFeature,
    modalStackFeature,
    tellingTelemetryFeature,
  ],
});

/** Shows these organizations among the integrations. */
export const azureAksConnectorFeature = getFeature({
  id: "azure-aks-connector",
  // Registers just the table and its menu; the dependency on the renderer feature brings in the
  // adding and removing that the table's buttons lead to.
  register: (di) => registerInjectablesFromModules(di, [integration]),
  dependencies: [
    azureAKSFeature,
    azureAKSRendererFeature,
    dropDownMenuFeature,
    integrationConnectorCommonFeature,
  ],
});
