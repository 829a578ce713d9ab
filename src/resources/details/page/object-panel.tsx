/*
 * Presents one Kubernetes object in a details panel as a title, a toolbar and the content. All
 * three get the same params, a cluster and a link, and look up for themselves what they need. The
 * content follows the object and goes from a spinner or a failure to the details, with a notice on
 * top once the object is gone.
 */
import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { parseKubeApi } from "#kube/api/paths.ts";
import { apiManagerInjectionToken } from "#kube/stores/contracts.ts";
import {
  type DetailsPanelPartProps,
  detailsPanelPresentationInjectionToken,
} from "#resources/details/panels/contracts.ts";
import { CopyTitle } from "#ui/components/drawer/drawer.tsx";
import { InfoPanel, Notice } from "#ui/components/indicators/notice.tsx";
import { Spinner } from "#ui/components/indicators/spinner.tsx";
import { Div, Span } from "#ui/elements/elements.ts";
import {
  kubeObjectToolbarMenuComponentInjectionToken,
  kubeResourceDetailsPanelKind,
  type ShownKubeObject,
} from "../contracts.ts";
import { Details } from "./details.tsx";
import { useKnownObject, useObject } from "./use-object.ts";

type PartProps = DetailsPanelPartProps<ShownKubeObject>;

/** What users call the kind of an object, while the cluster serves it. */
const useKindTitle = ({ clusterId, selfLink }: ShownKubeObject) => {
  const api = useInject(apiManagerInjectionToken, { clusterId }).getApi(selfLink);

  // Undefined when no API is found for the link, so callers need a fallback of their own.
  return api?.objectConstructor.kindTitle ?? api?.kind;
};

const Title = observer(({ params }: PartProps) => {
  const { selfLink } = params;
  // Missing parts drop out together with the colon: "Pod: web" becomes "web" when the kind has no
  // title.
  const title = [useKindTitle(params), parseKubeApi(selfLink)?.name].filter(Boolean).join(": ");

  return (
    <Div $flex={{ verticalAlign: "center", gap: "xs" }}>
      <Span $flexChild="shrinkable" $font={{ textOverflow: "ellipsis" }} title={title}>
        {title}
      </Span>
      <CopyTitle title={title} />
    </Div>
  );
});

const Toolbar = observer(({ params, tabId }: PartProps) => {
  const object = useKnownObject(params);
  // This hook runs even without an object, since React needs the same hooks in each render.
  const Menu = useInject(kubeObjectToolbarMenuComponentInjectionToken);

  return object && <Menu clusterId={params.clusterId} tabId={tabId} object={object} />;
});

const ContentOfObject = observer(({ params, tabId }: PartProps) => {
  const { object, isGone, failure } = useObject(params);
  // Has to stay above the early return for the same reason: the hooks may not change once the
  // object arrives.
  const kindTitle = useKindTitle(params);

  // A failure is shown only while there is no object. Once there is one, it stays on screen, even
  // when it is gone from the cluster.
  if (!object) {
    return <InfoPanel>{failure ? formatUnknownError(failure) : <Spinner $size="xl" />}</InfoPanel>;
  }

  return (
    <>
      {isGone && (
        <Notice $margin="s">
          This {kindTitle ?? object.kind} no longer exists in the cluster.
        </Notice>
      )}
      <Details
        // Nothing that the user has opened or revealed for one object is there for the next.
        key={object.getId()}
        clusterId={params.clusterId}
        tabId={tabId}
        object={object}
      />
    </>
  );
});

/** What is known of one object says nothing of the next. */
const Content = (props: PartProps) => (
  <ContentOfObject key={`${props.params.clusterId} ${props.params.selfLink}`} {...props} />
);

/**
 * The empty list of scopes matches the one that toPanel puts into its panels.
 */
export const kubeObjectPanelInjectable = getInjectable({
  id: "kube-object-panel",
  injectionToken: detailsPanelPresentationInjectionToken.for(kubeResourceDetailsPanelKind).for([]),
  instantiate: () => ({ Title, Toolbar, Content }),
});
