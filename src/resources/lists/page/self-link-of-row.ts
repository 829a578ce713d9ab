/** Marks the row of an object, so that others find out which one the user is at. */
export const getPropsOfRow = ({ selfLink }: { readonly selfLink: string }): object => ({
  "data-self-link": selfLink,
});

/** The object whose row has the focus, or else the one that is ticked. */
export const findSelfLinkOfRow = (): string | undefined => {
  const ticked = [
    ...document.querySelectorAll<HTMLElement>('[data-self-link]:has([aria-checked="true"])'),
  ];
  const row =
    document.activeElement?.closest<HTMLElement>("[data-self-link]") ??
    (ticked.length === 1 ? ticked[0] : undefined);

  return row?.dataset.selfLink;
};
