import { getModalKind } from "#ui/components/modal-stack/contracts.ts";

/** The dialog that adds an organization. With a tenant's id it begins where that tenant's secret is entered. */
export const addAzureOrganizationModalKind =
  getModalKind<[uiOrigin: string, tenantId?: string | undefined]>()("add-azure-organization");

/** The props of the steps of the dialog. */
export type StepProps = {
  readonly uiOrigin: string;
  /** Where to sign in. Nothing where most users do. */
  readonly authorityHost: string | undefined;
  readonly onBack: () => void;
};
