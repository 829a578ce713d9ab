import type { IComputedValue } from "mobx";
import { getInjectionToken2 } from "#core/container/injection-token.ts";

// Sections that stay open or closed as the user has left them, each under a key of its own.

export const expandableIsExpandedInjectionToken = getInjectionToken2<
  (storageKey: string) => IComputedValue<boolean>
>({ id: "expandable-is-expanded", cardinality: "one" })();

export const expandableExpandInjectionToken = getInjectionToken2<
  (storageKey: string) => () => void
>({ id: "expandable-expand", cardinality: "one" })();

export const expandableCollapseInjectionToken = getInjectionToken2<
  (storageKey: string) => () => void
>({ id: "expandable-collapse", cardinality: "one" })();

export const expandableToggleInjectionToken = getInjectionToken2<
  (storageKey: string) => () => void
>({ id: "expandable-toggle", cardinality: "one" })();
