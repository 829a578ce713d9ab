import { cloudAccountsPageFeature } from "#clouds/accounts/page/feature.ts";
import { awsEksEntityFeature } from "#clouds/aws/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { tellingTelemetryFeature } from "#core/telemetry/feature.ts";
import { clusterStateFeature } from "#kube/clusters/connecting/page/feature.ts";
import { kubernetesResourcesFeature } from "#resources/tabs/page/feature.ts";
import { modalStackFeature } from "#ui/components/modal-stack/feature.ts";
import * as accounts from "./accounts.ts";
import * as addModal from "./add-modal.tsx";
import * as afterAdding from "./after-adding.ts";
import * as assistant from "./assistant.ts";
import * as changing from "./changing.ts";
import * as codeModal from "./code-modal.tsx";
import * as integration from "./integration.tsx";
import * as mending from "./mending.tsx";
import * as menu from "./menu.tsx";
import * as navigatorKinds from "./navigator-kinds.ts";
import * as regionsModal from "./regions-modal.tsx";
import * as row from "./row.tsx";
import * as sessionTokenModal from "./session-token-modal.tsx";
import * as signInModal from "./sign-in-modal.tsx";
import * as ssoSteps from "./sso-steps.tsx";

/** Draws AWS profiles in the navigator, and lets the user add and change them. */
export const awsProfileNavigatorNodeFeature = getFeature({
  id: "aws-profile-navigator-node",
  register: (di) =>
    registerInjectablesFromModules(di, [
      accounts,
      addModal,
      afterAdding,
      assistant,
      changing,
      codeModal,
      integration,
      mending,
      menu,
      navigatorKinds,
      regionsModal,
      row,
      sessionTokenModal,
      signInModal,
      ssoSteps,
    ]),
  dependencies: [
    kubernetesResourcesFeature,
    clusterStateFeature,
    awsEksEntityFeature,
    cloudAccountsPageFeature,
    modalStackFeature,
    tellingTelemetryFeature,
  ],
});
