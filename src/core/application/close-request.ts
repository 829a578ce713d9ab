/** What main asks a page, over their connection, for the page to close its application. */
export const closeApplicationRequest = "close-application";
