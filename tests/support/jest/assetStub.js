module.exports = 1; // Metro replaces an imported asset by a number
