import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { persistedStateFeature } from "#storage/persisted-state/feature.ts";
import { buttonFeature } from "#ui/components/buttons/feature.ts";
import { iconFeature } from "#ui/components/icons/feature.ts";
import { modalQueueFeature } from "#ui/components/modal-queue/feature.ts";
import { elementComponentFeature } from "#ui/elements/feature.ts";
import * as dialog from "./dialog.tsx";
import * as wizard from "./wizard.ts";

/** Leads new users through the steps that features have for them. */
export const userOnboardingWizardFeature = getFeature({
  id: "user-onboarding-wizard",
  register: (di) => registerInjectablesFromModules(di, [dialog, wizard]),
  dependencies: [
    buttonFeature,
    elementComponentFeature,
    iconFeature,
    modalQueueFeature,
    persistedStateFeature,
  ],
});
