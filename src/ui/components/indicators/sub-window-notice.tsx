import { P } from "#ui/elements/elements.ts";
import { InfoPanel } from "./notice.tsx";

/** Takes the place of what a sub-window can't show. */
export const SubWindowNotice = ({
  reason,
  detail,
}: {
  readonly reason: string;
  readonly detail: string;
}) => (
  <InfoPanel role="alert">
    <P $color="textHighlight">{reason}</P>
    <P>{detail}</P>
  </InfoPanel>
);
