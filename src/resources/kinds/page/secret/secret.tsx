/*
 * Registers the list and the details of secrets from one kind bunch. The list shows the raw type,
 * the details a readable one where it exists. A TLS secret whose certificate can be decoded also
 * gets a section for that certificate, next to the one with the data.
 */
import { base64 } from "#core/utilities/parsers/base64.ts";
import { withTryForResult } from "#core/utilities/results/try-for-result.ts";
import {
  getHumanReadableSecretType,
  type Secret,
  secretKindBunch,
} from "#kube/kinds/secret/secret.ts";
import { openAddSecretDialogInjectionToken } from "#resources/create-dialogs/contracts.ts";
import { CertificateRows } from "#resources/details/certificates/page/certificate-rows.tsx";
import { secretDataDetailsComponentInjectionToken } from "#resources/details/items/replaceable-views.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { replaceable } from "#resources/details/page/replaceable.tsx";
import { getKindList } from "#resources/lists/page/kind-list.tsx";
import { SecretData } from "./secret-data.tsx";

export const secretBunch = getKindList(secretKindBunch, {
  newObject: { openDialog: (di, tab) => di.inject(openAddSecretDialogInjectionToken)(tab) },
  columns: [
    ["Keys", 260, (secret) => secret.getKeys()],
    ["Type", 260, (secret) => secret.type],
  ],
});

/**
 * The table id and the table kind come from the same field.
 */
export const {
  kind: secretTableId,
  kind: secretsTableKind,
  columnInjectionToken: secretColumnInjectionToken,
  showTabBunch: showSecretsTabBunch,
  showTabInjectionToken: showSecretsTabInjectionToken,
  navigationTargetKind: secretsNavigationTargetKind,
  navigateToInjectionToken: navigateToSecretsInjectionToken,
} = secretBunch;

/**
 * Gives the certificate as text, or an empty text if there is none to show. The section below
 * relies on that to decide whether it is visible.
 */
const getCertificate = ({ data, type }: Secret) => {
  // A missing entry is decoded as an empty text, and a failure to decode becomes a result instead
  // of an exception during rendering.
  const decoded = withTryForResult(base64.decode)(data?.["tls.crt"] ?? "");

  // Other types of secrets may have an entry of that name too, but it is ignored there.
  return type === "kubernetes.io/tls" && decoded.isOk ? decoded.value : "";
};

export const secretDetailsInjectable = getKindDetails(secretKindBunch, {
  firstRows: [["Type", ({ object: { type = "" } }) => getHumanReadableSecretType(type) ?? type]],
  rows: [["Immutable", ({ object }) => object.immutable && "Yes"]],
  sections: [
    {
      title: "Certificate",
      orderNumber: 10,
      // The certificate is decoded here and again for the rows, as nothing is kept between the
      // two.
      isVisible: (secret) => getCertificate(secret) !== "",
      Component: ({ object }) => <CertificateRows text={getCertificate(object)} />,
    },
    {
      title: "Data",
      orderNumber: 20,
      isVisible: ({ data = {} }) => Object.keys(data).length > 0,
      Component: replaceable(secretDataDetailsComponentInjectionToken, SecretData),
    },
  ],
});
