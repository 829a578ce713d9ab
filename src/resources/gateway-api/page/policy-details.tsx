/*
 * Builds the details of backend TLS policies and of reference grants. Both turn references into
 * links with toReferenceLink, passing the defaults for fields left out and the object's own
 * namespace as fallback. The policy adds a section for its validation settings, while the grant
 * needs only rows.
 */
import {
  type BackendTLSPolicy,
  backendTlsPoliciesKindBunch,
} from "#kube/kinds/gateway-api/backend-tls-policy.ts";
import { referenceGrantsKindBunch } from "#kube/kinds/gateway-api/reference-grant.ts";
import type { DetailsProps } from "#resources/details/items/contracts.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { toConditions, toLines } from "#resources/details/page/values.tsx";
import { DrawerItem, NoItemsDetailItem } from "#ui/components/drawer/rows.tsx";
import { toConfigMap, toReferenceLink, toService } from "./reference-link.tsx";

/** How gateways make sure that it is the service that they speak with. */
export const BackendTlsPolicyValidationDetailItem = ({
  object,
  ...tab
}: DetailsProps<BackendTLSPolicy>) => {
  // These getters run before the check for a missing validation, so they have to cope with a
  // policy that has none.
  const wellKnown = object.getWellKnownCACertificates();
  const certificates = object.getCaCertificateRefs();
  const names = object.getSubjectAltNames();

  if (!object.getValidation()) {
    return <NoItemsDetailItem>No validation</NoItemsDetailItem>;
  }

  // Certificate references of kind ConfigMap or Secret, or with no kind, become links, with
  // ConfigMap as the default. Other kinds stay plain text, such as "Bundle/root". An alternative
  // name is read from uri when its type is "URI" and from hostname otherwise.
  return (
    <>
      <DrawerItem name="Hostname">{object.getHostname() ?? "<none>"}</DrawerItem>
      {wellKnown && <DrawerItem name="Well-Known CA Certificates">{wellKnown}</DrawerItem>}
      {certificates.length > 0 && (
        <DrawerItem name="CA Certificate Refs">
          {toLines(
            certificates.map((reference) =>
              ["ConfigMap", "Secret", "", undefined].includes(reference.kind)
                ? toReferenceLink(reference, toConfigMap, object.getNs(), tab)
                : `${reference.kind}/${reference.name}`,
            ),
          )}
        </DrawerItem>
      )}
      {names.length > 0 && (
        <DrawerItem name="Subject Alt Names">
          {toLines(
            names.map(({ type, uri = "", hostname = "" }) =>
              type === "URI" ? `URI: ${uri}` : `Hostname: ${hostname}`,
            ),
          )}
        </DrawerItem>
      )}
    </>
  );
};

/**
 * A target may narrow itself to one section, which follows the link after a comma, as in "Service
 * web, https". Conditions are kept per ancestor, one block for each, since different gateways can
 * judge the same policy differently.
 */
export const backendTlsPolicyDetailsInjectable = getKindDetails(backendTlsPoliciesKindBunch, {
  firstRows: [
    [
      "Targets",
      ({ object, ...tab }) =>
        toLines(
          object.getTargetRefs().map((target) => (
            <>
              {target.kind} {toReferenceLink(target, toService, object.getNs(), tab)}
              {target.sectionName && `, ${target.sectionName}`}
            </>
          )),
        ),
    ],
    [
      "Conditions",
      ({ object }) =>
        toLines(object.getAncestorStatuses().map(({ conditions }) => toConditions(conditions))),
    ],
  ],
  sections: [
    { title: "Validation", orderNumber: 10, Component: BackendTlsPolicyValidationDetailItem },
  ],
});

/**
 * "From" is plain text because a grant names only a kind and a namespace there, not an object to
 * link to. In "To" the name is optional, and leaving it out grants access to all objects of that
 * kind, so only the kind is shown. Taking the name out and putting it back after the check gives
 * toReferenceLink a name that is surely set.
 */
export const referenceGrantDetailsInjectable = getKindDetails(referenceGrantsKindBunch, {
  firstRows: [
    [
      "From",
      ({ object }) =>
        toLines(object.getFrom().map(({ kind, namespace }) => `${kind} from ${namespace}`)),
    ],
    [
      "To",
      ({ object, ...tab }) =>
        toLines(
          object.getTo().map(({ name, ...target }) => (
            <>
              {target.kind}{" "}
              {name && toReferenceLink({ name, ...target }, toService, object.getNs(), tab)}
            </>
          )),
        ),
    ],
  ],
});
