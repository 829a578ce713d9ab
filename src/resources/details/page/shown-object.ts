/*
 * Turns a shown object into a details panel and back. Both directions must agree on the kind and
 * the empty scopes, since the cast of the params rests on that check alone.
 */
import type { PresentedDetailsPanel } from "#resources/details/panels/contracts.ts";
import { kubeResourceDetailsPanelKind, type ShownKubeObject } from "../contracts.ts";

export const toPanel = (params: ShownKubeObject): PresentedDetailsPanel => ({
  kind: kubeResourceDetailsPanelKind,
  scopeIds: [],
  params,
});

/** Nothing for a panel that shows something else. */
export const getObjectOfPanel = (
  panel: PresentedDetailsPanel | undefined,
): ShownKubeObject | undefined =>
  panel?.kind === kubeResourceDetailsPanelKind && panel.scopeIds.length === 0
    ? (panel.params as ShownKubeObject)
    : undefined;
