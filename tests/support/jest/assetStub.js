module.exports = 1; // Metro gives an asset's number; Node has no assets
