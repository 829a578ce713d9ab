/** The page of the application window tells main with this that it takes addresses from now on. */
export const takesAddressesMessage = "takes ostrel addresses";
