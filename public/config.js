// Settings of this panel; src/config.ts describes them. What is not named here keeps its default.
window.ZORUN_CONFIG = {}
