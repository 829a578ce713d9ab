/*
 * Draws one secret of a service account as a block of name, value, creation time and type. The
 * secret arrives either as an object or as a bare name; for a bare name the other three rows read
 * as unknown. A token stays masked until its icon is clicked.
 */
import { useState } from "react";
import type { Secret } from "#kube/kinds/secret/secret.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import { KubeObjectDetailsLink } from "#resources/details/page/links.tsx";
import { DrawerItem } from "#ui/components/drawer/rows.tsx";
import { Icon } from "#ui/components/icons/icon.tsx";
import { LocaleDate } from "#ui/components/texts/dates.tsx";
import { Div } from "#ui/elements/elements.ts";

const unknown = "<unknown>";

/**
 * The mask is 16 dots whatever the token's length, so it does not give the length away. The shown
 * state belongs to this one instance, which means revealing one token leaves the others masked and
 * a remount masks it again.
 */
const Token = ({ token }: { readonly token: string }) => {
  const [isShown, setIsShown] = useState(false);

  return (
    <>
      {isShown ? token : "•".repeat(16)}{" "}
      <Icon
        small
        material={isShown ? "lock" : "lock_open"}
        $tooltip={isShown ? "Hide value" : "Show value"}
        onClick={() => setIsShown(!isShown)}
      />
    </>
  );
};

/**
 * A secret may carry no creation time, in which case the same placeholder appears as for an
 * unresolved one.
 */
const getCreation = ({ metadata: { creationTimestamp } }: Secret) =>
  creationTimestamp ? <LocaleDate date={creationTimestamp} /> : unknown;

/** A secret that a service account uses, or no more than its name where the cluster has none of that name. */
export const ServiceAccountsSecret = ({
  secret,
  ...tab
}: ClusterTab & { readonly secret: Secret | string }) => {
  // Undefined here means that only the name is known, and each row below branches on it.
  const known = typeof secret === "string" ? undefined : secret;
  const token = known?.getToken();

  // The value row tells two cases apart: an unresolved secret shows the placeholder, while a
  // secret that was found but has no token gets no Token element at all.
  return (
    <Div $margin={{ bottom: "xs" }}>
      <DrawerItem name="Name">
        {known ? <KubeObjectDetailsLink object={known} {...tab} /> : (secret as string)}
      </DrawerItem>
      <DrawerItem name="Value">{known ? token && <Token token={token} /> : unknown}</DrawerItem>
      <DrawerItem name="Created at">{known ? getCreation(known) : unknown}</DrawerItem>
      <DrawerItem name="Type">{known ? known.type : unknown}</DrawerItem>
    </Div>
  );
};
