/** Shows an element above everything else in the page, and gives the function that hides it. */
export const showAsPopover = (element: HTMLElement | null): (() => void) => {
  element?.showPopover();

  return () => {
    if (element?.isConnected) {
      element.hidePopover();
    }
  };
};
