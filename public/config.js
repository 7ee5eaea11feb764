// Settings of this panel; the README lists them. What is not named here keeps its default.
window.ZORUN_CONFIG = {}
