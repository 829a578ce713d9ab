/*
 * Reads the kinds by which Flux talks to other services. An alert names the provider that its
 * messages go to, while a receiver works the other way round and takes calls from outside. The
 * classes share no code beyond FluxObject. Lists and maps that are missing come back empty, so
 * callers can go through them without a check, while missing single values stay undefined.
 */
import { declareFluxKind } from "./declare-flux-kind.ts";
import { FluxObject, type FluxReference, type SecretReference } from "./flux-object.ts";

type AlertSpec = {
  /**
   * Holds just a name, with no kind or namespace, so it can only be looked up as a Provider next
   * to the alert.
   */
  readonly providerRef: { readonly name?: string };
  readonly eventSeverity: string;
  readonly eventSources: readonly FluxReference[];
  readonly summary: string;
  readonly eventMetadata: Readonly<Record<string, string>>;
  readonly inclusionList: readonly string[];
  readonly exclusionList: readonly string[];
};

/** Which events are told, and to whom. */
export class Alert extends FluxObject<AlertSpec> {
  static readonly kind = "Alert";
  /**
   * Alerts and providers are addressed in v1beta3, but receivers in v1. The versions belong to
   * each kind and can't be shared across the group.
   */
  static readonly apiBase = "/apis/notification.toolkit.fluxcd.io/v1beta3/alerts";

  getProviderRefName(): string | undefined {
    return this.spec.providerRef?.name;
  }

  getEventSeverity(): string | undefined {
    return this.spec.eventSeverity;
  }

  getEventSources(): readonly FluxReference[] {
    return this.spec.eventSources ?? [];
  }

  getSummary(): string | undefined {
    return this.spec.summary;
  }

  /**
   * Without metadata each call returns a new empty object, so the result should not be compared by
   * identity.
   */
  getEventMetadata(): Readonly<Record<string, string>> {
    return this.spec.eventMetadata ?? {};
  }

  getInclusionList(): readonly string[] {
    return this.spec.inclusionList ?? [];
  }

  getExclusionList(): readonly string[] {
    return this.spec.exclusionList ?? [];
  }
}

type ProviderSpec = {
  readonly type: string;
  readonly address: string;
  readonly channel: string;
  readonly secretRef: SecretReference;
};

/** A service that alerts are sent to. */
export class Provider extends FluxObject<ProviderSpec> {
  static readonly kind = "Provider";
  static readonly apiBase = "/apis/notification.toolkit.fluxcd.io/v1beta3/providers";

  getType(): string | undefined {
    return this.spec.type;
  }

  getAddress(): string | undefined {
    return this.spec.address;
  }

  getChannel(): string | undefined {
    return this.spec.channel;
  }

  /**
   * Gives the name of the secret only. Its content is not read here.
   */
  getSecretRefName(): string | undefined {
    return this.spec.secretRef?.name;
  }
}

type ReceiverSpec = {
  readonly type: string;
  readonly events: readonly string[];
  /**
   * The objects that a call to the receiver is about, by kind and name, as in the event sources of
   * an alert.
   */
  readonly resources: readonly FluxReference[];
  readonly secretRef: SecretReference;
};

/** Lets other services say that there is something new. */
export class Receiver extends FluxObject<ReceiverSpec, { readonly webhookPath: string }> {
  static readonly kind = "Receiver";
  static readonly apiBase = "/apis/notification.toolkit.fluxcd.io/v1/receivers";

  getType(): string | undefined {
    return this.spec.type;
  }

  getEvents(): readonly string[] {
    return this.spec.events ?? [];
  }

  getResources(): readonly FluxReference[] {
    return this.spec.resources ?? [];
  }

  /**
   * Comes from the status and not from the spec: the controller sets the path, so it is undefined
   * until then.
   */
  getWebhookPath(): string | undefined {
    return this.status?.webhookPath;
  }

  getSecretRefName(): string | undefined {
    return this.spec.secretRef?.name;
  }
}

export const alertsKindBunch = declareFluxKind(Alert);
export const providersKindBunch = declareFluxKind(Provider);
export const receiversKindBunch = declareFluxKind(Receiver);
