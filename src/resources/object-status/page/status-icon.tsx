/*
 * Shows a warning icon for an object that contributed functions have something to say about, and a
 * dialog with the texts when it is clicked. The functions are collected by version, kind, cluster
 * and tab, and the icon calls each with its object while rendering. The dialog receives the texts
 * found and a plain copy of the object, and adds the actions contributed for that kind or for
 * every kind. Both collections are reactive, so contributions that arrive later appear by
 * themselves.
 */
import { computed } from "mobx";
import { observer } from "mobx-react";
import type { ComponentProps } from "react";
import { getInjectableComponent } from "#core/container/components/injectable-component.tsx";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { computedInjectManyWithMetaInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { computedInjectManySettledInjectionToken } from "#core/container/reactive/computed-inject-many-settled.ts";
import { toIdentifiable } from "#core/utilities/contributions/contributions.ts";
import { orderByOrderNumber } from "#core/utilities/contributions/order.ts";
import { isDefined } from "#core/utilities/values/defined.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import type { KubeResource } from "#kube/kind-registry/contracts.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import { CloseIcon, WarningIcon } from "#ui/components/icons/named-icons.tsx";
import { ReactiveDuration } from "#ui/components/texts/dates.tsx";
import { Button, Div, Li, Span, Ul } from "#ui/elements/elements.ts";
import { ContributionErrorBoundary } from "#ui/elements/error-boundaries/contribution-error-boundary.tsx";
import { useClosePopover } from "#ui/elements/plugins/popover.tsx";
import {
  type KubeObjectStatusText,
  kubeObjectKindLifecycle,
  kubeObjectStatusTextInjectionToken,
  kubeObjectStatusWarningActionInjectionToken,
  type ObjectKindInTab,
  universalKubeResourceKind,
} from "../contracts.ts";

/** The functions that tell of the warnings of a kind's objects. */
export const kubeObjectStatusTextsForObjectInjectable = getInjectable({
  id: "kube-object-status-texts-for-object",
  lifecycle: kubeObjectKindLifecycle,
  // The token is narrowed by version and then by kind, so a function for "apps/v1" and
  // "Deployment" is not asked about a Deployment of another version. The lifecycle is keyed by the
  // same four values, so all icons of a kind in one tab share this collection and don't each build
  // their own.
  instantiate: (di, { apiVersion, kind, clusterId, tabId }: ObjectKindInTab) =>
    di.inject(computedInjectManySettledInjectionToken)(
      kubeObjectStatusTextInjectionToken.for(apiVersion).for(kind),
      { clusterId, tabId },
    ),
});

export const kubeObjectStatusWarningActionsInjectable = getInjectable({
  id: "kube-object-status-warning-actions",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  // Keyed by the kind alone, so objects of one kind share their actions whatever their version,
  // cluster or tab.
  instantiate: (di, kind: string) => {
    const injectMany = di.inject(computedInjectManyWithMetaInjectionToken);
    // Two collections, one for the kind itself and one for the actions that stand below the
    // warnings of every kind.
    const actions = [kind, universalKubeResourceKind].map((each) =>
      injectMany(kubeObjectStatusWarningActionInjectionToken.for(each)),
    );

    // Ordered after merging, so that the numbers count across both collections: an action for
    // every kind with 10 comes before one for this kind with 20. Each action is given its id here,
    // which the dialog needs for the key and for the error boundary.
    return computed(() =>
      orderByOrderNumber(actions.flatMap((each) => each.get()).map(toIdentifiable)),
    );
  },
});

type OfObject = ClusterTab & { readonly object: KubeObject };

/** Warns of an object, if there is anything to warn of. A click tells what. */
export const KubeObjectStatusIcon = getInjectableComponent<
  OfObject & Omit<ComponentProps<typeof Button>, keyof OfObject>
>({
  id: "kube-object-status-icon",
  Component: observer(({ object, clusterId, tabId, ...props }) => {
    const { apiVersion, kind } = object;
    // A new object at each render does no harm, because the instance is found by the four values
    // in it.
    const ofKind = { apiVersion, kind, clusterId, tabId };
    // The functions are called during the render of an observer, so a change in anything
    // observable that they read renders the icon again. Null and undefined both mean that there is
    // nothing to warn of and are dropped.
    const texts = useInject(kubeObjectStatusTextsForObjectInjectable, ofKind)
      .get()
      .map((getText) => getText(object))
      .filter(isDefined);

    // Without warnings this is false, for which React draws nothing; the bare length would be
    // drawn as 0. The dialog gets the object as it is after a round trip through JSON, so actions
    // receive plain data without the methods of the class. The caller's props are spread last and
    // therefore override the label, the tooltip and even the popover given here.
    return (
      texts.length > 0 && (
        <Button
          aria-label="Inspect Warning"
          $tooltip="Inspect Warning"
          $flexChild="fixed"
          $popover={() => (
            <Warnings
              resource={JSON.parse(JSON.stringify(object))}
              clusterId={clusterId}
              tabId={tabId}
              texts={texts}
            />
          )}
          {...props}
        >
          <WarningIcon $size="l" $color="warning" />
        </Button>
      )
    );
  }),
});

/**
 * The rest of the props is the cluster and the tab, which are handed on to each action together
 * with the resource.
 */
const Warnings = observer(
  ({
    resource,
    texts,
    ...tab
  }: ClusterTab & {
    /**
     * Its kind decides which actions are offered, so it has to be that of the object that the
     * texts are about.
     */
    readonly resource: KubeResource;
    readonly texts: readonly KubeObjectStatusText[];
  }) => {
    const close = useClosePopover();
    const actions = useInject(kubeObjectStatusWarningActionsInjectable, resource.kind).get();

    // The header and the actions keep their size while the list between them scrolls, so the close
    // button and the actions stay in reach at the greatest height of 360. One full stop at the end
    // of a text is taken off and one is put back, so "Torn" and "Torn." both read "Torn." Each
    // action has an error boundary of its own, so that one that fails to render doesn't take the
    // texts or the other actions with it.
    return (
      <Div
        role="dialog"
        aria-label="Warning"
        $flex={{ direction: "vertical" }}
        $style={{ maxWidth: 520, maxHeight: 360 }}
        $backgroundColor="backgroundPrimary"
        $border={{ width: "xxs", color: "grey60", radius: "m" }}
        $boxShadow
        $font={{ lineHeight: "normal" }}
      >
        <Div
          $flex={{ verticalAlign: "center", horizontalAlign: "space-between" }}
          $flexChild="fixed"
          $padding={{ vertical: "xs", horizontal: "s" }}
          $border={{ bottom: { width: "xxs", color: "grey60" } }}
        >
          <Span $font={{ bold: "600" }} $color="textHighlight">
            Warning
          </Span>
          <CloseIcon $size="m" aria-label="Close" $tooltip="Close" $onClick={close} />
        </Div>
        <Ul $padding="s" $overflow={{ y: "auto" }}>
          {texts.map(({ text, timestamp }) => (
            <Li key={`${text}${timestamp}`} $font={{ forceWrap: true }}>
              {text.replace(/\.$/, "")}.{" "}
              {timestamp && (
                <Span $color="textMuted">
                  (<ReactiveDuration timestamp={timestamp} />)
                </Span>
              )}
            </Li>
          ))}
        </Ul>
        {actions.length > 0 && (
          <Div
            $flex={{ horizontalAlign: "space-around" }}
            $flexChild="fixed"
            $padding="xs"
            $border={{ top: { width: "xxs", color: "grey60" } }}
          >
            {actions.map(({ id, Component }) => (
              <ContributionErrorBoundary
                key={id}
                surface="warning-action"
                id={id}
                Contribution={Component}
                contributionProps={{ kubeResource: resource, ...tab }}
              />
            ))}
          </Div>
        )}
      </Div>
    );
  },
);

/** The header of a column of these icons. */
export const KubeObjectStatusHeadingIcon = () => (
  <WarningIcon $size="l" $color="grey30" $tooltip="Warnings" />
);
