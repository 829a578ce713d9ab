/*
 * Sets up the details of a role, whose one section shows its policy rules.
 */
import { Role } from "#kube/kinds/role/role.ts";
import { rulesSection } from "#resources/details/access/page/policy-rules.tsx";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";

export const roleDetailsInjectable = getKindDetails(Role, { sections: [rulesSection] });
