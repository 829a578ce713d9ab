/*
 * Sets up the details of a secret: its type, in readable form where there is one, whether it is
 * immutable, and its data.
 */
import { getHumanReadableSecretType, Secret } from "#kube/kinds/secret/secret.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { SecretData } from "./secret-data.tsx";

export const secretDetailsInjectable = getKindDetails(Secret, {
  firstRows: [["Type", ({ object: { type = "" } }) => getHumanReadableSecretType(type) ?? type]],
  rows: [["Immutable", ({ object }) => object.immutable && "Yes"]],
  sections: [
    {
      title: "Data",
      orderNumber: 10,
      // Hides the section for missing data as well as for an empty object.
      isVisible: ({ data = {} }) => Object.keys(data).length > 0,
      Component: SecretData,
    },
  ],
});
