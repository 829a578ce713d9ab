/** The links that pages want to open, in the user's browser as far as the user wants it too. */
export type WantedLinks = {
  readonly follow: (address: string) => void;
  /** Not only the user's clicks but also scripts lead to links in frames of other sites. */
  readonly followIfConfirmed: (address: string) => void;
  /** The browser opens a window for a page. For scripts that the user did not call, it opens none. */
  readonly confirm: () => void;
};

export const createWantedLinks = (onLink: (address: string) => void): WantedLinks => {
  let unconfirmed = "";

  const follow = (address: string) => {
    // The window that the browser may open next is for this one.
    unconfirmed = "";
    onLink(address);
  };

  return {
    follow,
    followIfConfirmed: (address) => {
      unconfirmed = address;
    },
    confirm: () => {
      if (unconfirmed) {
        follow(unconfirmed);
      }
    },
  };
};
