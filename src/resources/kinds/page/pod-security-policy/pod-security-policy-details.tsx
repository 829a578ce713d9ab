/*
 * Turns the spec of a PodSecurityPolicy into one "Policy" section, with a row for each field of
 * the spec, whatever the field is called.
 */
import { startCase } from "es-toolkit";
import { PodSecurityPolicy } from "#kube/kinds/pod-security-policy/pod-security-policy.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { DrawerItem } from "#ui/components/drawer/rows.tsx";

const format = (value: unknown): string => {
  if (Array.isArray(value)) {
    return value.map(format).join(", ");
  }

  // Nested objects become JSON text, so { rule: "RunAsAny" } reads {"rule":"RunAsAny"}, and null
  // reads "null".
  return typeof value === "object" ? JSON.stringify(value) : String(value);
};

export const podSecurityPolicyDetailsInjectable = getKindDetails(PodSecurityPolicy, {
  sections: [
    {
      title: "Policy",
      orderNumber: 10,
      Component: ({ object }) =>
        Object.entries(object.spec).map(([name, value]) => (
          <DrawerItem key={name} name={startCase(name)}>
            {format(value)}
          </DrawerItem>
        )),
    },
  ],
});
