/*
 * Declares the list and the details of ingresses from one kind bunch. The list bunch is built
 * first, and its tokens are then exported under names for this kind. The details add rows for the
 * load balancer, class, default backend and TLS, and a section with the rules. Two of their views,
 * the load balancer points and the rules, can be replaced through injection tokens.
 */
import { ingressKindBunch } from "#kube/kinds/ingress/ingress.ts";
import {
  ingressDetailsPointsComponentInjectionToken,
  ingressDetailsRulesComponentInjectionToken,
} from "#resources/details/items/replaceable-views.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { replaceable, useReplacement } from "#resources/details/page/replaceable.tsx";
import { toLines, toLink } from "#resources/details/page/values.tsx";
import { ageColumn } from "#resources/lists/page/common-columns.tsx";
import { getKindList } from "#resources/lists/page/kind-list.tsx";
import { IngressRules } from "./ingress-rules.tsx";

export const ingressBunch = getKindList(ingressKindBunch, {
  columns: [
    ["Class", 120, (ingress) => ingress.spec.ingressClassName],
    ["Load Balancers", 160, (ingress) => ingress.getLoadBalancers()],
    ["Ports", 90, (ingress) => ingress.getPorts()],
    ageColumn,
    ["Rules", 360, (ingress) => ingress.getRoutes()],
  ],
});

/**
 * The same kind value goes out under two names, one as table id and one as table kind, so they
 * can't differ.
 */
export const {
  kind: ingressTableId,
  kind: ingressesTableKind,
  columnInjectionToken: ingressColumnInjectionToken,
  showTabBunch: showIngressesTabBunch,
  showTabInjectionToken: showIngressesTabInjectionToken,
  navigationTargetKind: ingressesNavigationTargetKind,
  navigateToInjectionToken: navigateToIngressesInjectionToken,
} = ingressBunch;

export const ingressDetailsInjectable = getKindDetails(ingressKindBunch, {
  firstRows: [
    [
      "Load Balancer",
      (props) => {
        // This is a hook, so it has to run on each render, ahead of the choice below.
        const Points = useReplacement(ingressDetailsPointsComponentInjectionToken);

        // A replacement gets all the props of the row; without one, the plain load balancer values
        // are shown.
        return Points ? <Points {...props} /> : props.object.getLoadBalancers();
      },
    ],
  ],
  rows: [
    [
      "Class",
      ({ object, ...tab }) =>
        toLink("networking.k8s.io/v1", "IngressClass", object.spec.ingressClassName, tab),
    ],
    [
      "Default Backend",
      ({ object, ...tab }) => {
        // An ingress without a default backend yields an empty object here, which leaves both
        // names undefined.
        const { serviceName, servicePort } = object.getServiceNamePort() ?? {};

        // With service "web" and port 80 the row reads "web:80", where only the name is a link.
        // Without a name there is no stray colon.
        return (
          serviceName && (
            <>
              {toLink("v1", "Service", serviceName, tab, object.getNs())}:{servicePort}
            </>
          )
        );
      },
    ],
    [
      "TLS",
      ({ object, ...tab }) =>
        toLines(
          object.spec.tls?.map(({ hosts = [], secretName }) => (
            <>
              {hosts.join(", ")} {toLink("v1", "Secret", secretName, tab, object.getNs())}
            </>
          )),
        ),
    ],
  ],
  sections: [
    {
      title: "Rules",
      orderNumber: 10,
      // An ingress that has only a default backend has no rules, so the section is hidden, not
      // shown empty.
      isVisible: (ingress) => ingress.getRules().length > 0,
      Component: replaceable(ingressDetailsRulesComponentInjectionToken, IngressRules),
    },
  ],
});
