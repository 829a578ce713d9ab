/*
 * Shows the addresses of an application as badges, in one view for those inside the cluster and in
 * another for those outside. Both views gather the network dependencies through the same hook,
 * pick the endpoints that matter to them and leave the drawing to one shared component. Only
 * exposed addresses become links, and opening one is reported to telemetry.
 */
import { observer } from "mobx-react";
import type { ReactNode } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import type { Application } from "#kube/kinds/application/application.ts";
import {
  getExposedUrlEndpoints,
  getInternalUrlEndpoints,
  type UrlEndpoint,
} from "#kube/kinds/application/application-urls.ts";
import {
  getNetworkDependencies,
  networkOfNamespaceForInjectionToken,
} from "#kube/kinds/application/network-dependencies.ts";
import type { DetailsProps } from "#resources/details/items/contracts.ts";
import { Badge } from "#ui/components/indicators/badge.tsx";
import { BrowserLink } from "#ui/components/links/links.tsx";
import { Div } from "#ui/elements/elements.ts";

type Props = DetailsProps<Application>;

/**
 * Being a hook, it must be called unconditionally while a component renders. Both callers are
 * observers, so that they can follow what get reads.
 */
const useNetwork = ({ object, clusterId }: Props) => {
  const getNetwork = useInject(networkOfNamespaceForInjectionToken, { clusterId });

  return getNetworkDependencies(object, getNetwork({ namespace: object.getNs() ?? "" }).get());
};

const Urls = ({
  endpoints,
  explanationOfNone,
  renderUrl = (url) => url,
}: {
  /**
   * Several resources may lead to the same url, so the url and the resource's id together make the
   * key of a badge.
   */
  readonly endpoints: readonly UrlEndpoint[];
  readonly explanationOfNone: string;
  /**
   * When left out, the url itself is the label, as in the internal view.
   */
  readonly renderUrl?: (url: string) => ReactNode;
}) => (
  <Div $flex={{ wrap: true, gap: "xs" }}>
    {endpoints.length === 0 && <Badge label="None" $tooltip={explanationOfNone} />}
    {endpoints.map(({ url, resource }) => (
      <Badge
        key={`${url} ${resource.getId()}`}
        label={renderUrl(url)}
        $tooltip={`Controlled by ${resource.getName()} (${resource.kind})`}
      />
    ))}
  </Div>
);

/** Where other pods reach an application. */
export const InternalUrls = observer((props: Props) => (
  <Urls
    endpoints={getInternalUrlEndpoints(useNetwork(props))}
    explanationOfNone="There is no service exposing this application within the cluster to other pods"
  />
));

/** Where an application is reached from outside the cluster. */
export const ExposedUrls = observer((props: Props) => {
  // Injected here and not in renderUrl, which runs once for each endpoint, where a hook may not be
  // called.
  const tellTelemetry = useInject(tellTelemetryInjectionToken);

  return (
    <Urls
      endpoints={getExposedUrlEndpoints(useNetwork(props))}
      explanationOfNone="There is no service/ingress exposing this application outside of the cluster"
      renderUrl={(url) =>
        // The star stands for any host.
        url.includes("*") ? (
          url
        ) : (
          <BrowserLink
            to={url}
            onLinkOpened={() =>
              tellTelemetry({
                name: "application",
                action: "open-app-url",
                userInteraction: true,
                params: { url },
              })
            }
          >
            {url}
          </BrowserLink>
        )
      }
    />
  );
});
