import { configure } from "@testing-library/react";

configure({ asyncUtilTimeout: 30_000 });

// files that run one after the other share a browser: what one leaves behind is none of the next one's business
localStorage.clear();
sessionStorage.clear();
