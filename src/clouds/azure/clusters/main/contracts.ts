import { type IObservableValue, type ObservableMap, runInAction } from "mobx";
import type { AzureOrganization } from "#clouds/azure/sign-in/contracts.ts";
import { getServiceInjectionToken } from "#core/container/injection-token.ts";

/** Asks every sign-in which organizations it leads to, and gives all. */
export const refreshTenantsInjectionToken =
  getServiceInjectionToken<() => Promise<readonly AzureOrganization[]>>("refresh-azure-tenants");

export type AzureSubscription = {
  readonly subscription: { readonly subscriptionId?: string; readonly displayName?: string };
  /** The sign-in that has found it. */
  readonly authRecordId: string;
};

export const listAzureSubscriptionsInjectionToken = getServiceInjectionToken<
  (tenantId: string) => Promise<readonly AzureSubscription[]>
>("list-azure-subscriptions");

/** Each has what it is named after listed anew when it grows. */
export const azureReloadSignalsInjectionToken = getServiceInjectionToken<{
  readonly organizations: IObservableValue<number>;
  readonly subscriptions: IObservableValue<number>;
  readonly resourceGroups: IObservableValue<number>;
}>("azure-reload-signals");

export const signalReload = (signal: IObservableValue<number>): void =>
  runInAction(() => signal.set(signal.get() + 1));

/** The certificates by which clusters are known, in base64. Their keys begin with the tenant's id. */
export const azureCertificateAuthoritiesInjectionToken = getServiceInjectionToken<
  Promise<ObservableMap<string, string>>
>("azure-certificate-authorities");

/** Where the kubeconfigs of an organization's clusters lie. */
export const getFolderOfAzureKubeconfigs = (tenantId: string): readonly string[] => [
  "azure",
  tenantId,
];
