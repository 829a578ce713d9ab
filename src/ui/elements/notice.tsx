/** Takes the place of what a sub-window can't show. */
export const Notice = ({
  reason,
  detail,
}: {
  readonly reason: string;
  readonly detail: string;
}) => (
  <div className="SubWindowNotice" role="alert">
    <p>{reason}</p>
    <p className="text-secondary">{detail}</p>
  </div>
);
