// SPDX-License-Identifier: MIT
pragma solidity ^0.8.20;

import "./Money.sol";

/// Trades over pools that keep the product of their two sides. Each market has pools of its own.
contract Router {
    struct Pool {
        uint256 market;
        address[2] tokens;
        uint256[2] amounts;
    }

    struct Trade {
        uint256 market;
        /// From the token that is sold to the one that is bought.
        address[] path;
        /// What is sold after the cuts, which are taken on top of it.
        uint256 amount;
        Cut[] cuts;
        /// Taken from what was bought.
        Cut[] lateCuts;
        /// What must be left for the recipient.
        uint256 minimum;
        address recipient;
        uint256 deadline;
    }

    /// By market, how much of the first token lies in its pool with the second.
    mapping(uint256 => mapping(address => mapping(address => uint256))) public reserves;

    event Traded(address indexed seller, address indexed recipient, address sold, address bought, uint256 amount);

    /// Anybody may add to the pools: tokens are minted for it, coins come along.
    function stock(Pool[] calldata pools) external payable {
        uint256 coins;
        for (uint256 index = 0; index < pools.length; index++) {
            Pool calldata pool = pools[index];
            for (uint256 side = 0; side < 2; side++) {
                address token = pool.tokens[side];
                uint256 amount = pool.amounts[side];
                reserves[pool.market][token][pool.tokens[1 - side]] += amount;
                if (token == address(0)) coins += amount;
                else if (amount > 0) Token(token).mint(address(this), amount);
            }
        }
        require(msg.value == coins, "Router: the coins do not fit");
    }

    /// What a sale along the path would bring now; nothing where a pool is missing.
    function preview(uint256 market, address[] calldata path, uint256 amount) public view returns (uint256) {
        for (uint256 step = 1; step < path.length; step++) {
            uint256 own = reserves[market][path[step - 1]][path[step]];
            if (own == 0) return 0;
            amount = yield(own, reserves[market][path[step]][path[step - 1]], amount);
        }
        return amount;
    }

    function trade(Trade calldata order) external payable returns (uint256 amount) {
        require(block.timestamp <= order.deadline, "Router: the quote is too old");
        address sold = order.path[0];
        address bought = order.path[order.path.length - 1];
        Money.take(sold, order.amount + Money.sum(order.cuts));
        Money.giveAll(sold, order.cuts);

        amount = order.amount;
        for (uint256 step = 1; step < order.path.length; step++) {
            amount = move(order.market, order.path[step - 1], order.path[step], amount);
        }
        uint256 late = Money.sum(order.lateCuts);
        require(amount >= order.minimum + late, "Router: less than the minimum");
        Money.giveAll(bought, order.lateCuts);
        amount -= late;
        Money.give(bought, order.recipient, amount);
        emit Traded(msg.sender, order.recipient, sold, bought, amount);
    }

    function move(uint256 market, address from, address to, uint256 amount) private returns (uint256 result) {
        uint256 own = reserves[market][from][to];
        uint256 other = reserves[market][to][from];
        result = yield(own, other, amount);
        reserves[market][from][to] = own + amount;
        reserves[market][to][from] = other - result;
    }

    /// The pools keep three thousandths.
    function yield(uint256 own, uint256 other, uint256 amount) private pure returns (uint256) {
        uint256 counted = amount * 997;
        return counted * other / (own * 1000 + counted);
    }
}
